#include "Services/ServiceLocator.h"

#include <cstdlib>
#include <cxxabi.h>
#include <utility>

namespace Tornik::Services
{
namespace
{
std::string ShortName(std::type_index type)
{
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> full(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                           std::free);
    const std::string name = status == 0 ? full.get() : type.name();
    const auto colon = name.rfind(':');
    return colon == std::string::npos ? name : name.substr(colon + 1);
}
}

ServiceLocator::All& ServiceLocator::Services()
{
    static All services;
    return services;
}

void ServiceLocator::Put(std::type_index type, Entry entry)
{
    // The one before goes after the new one is found: it may look for services while it ends.
    std::swap(Services()[type], entry);
}

void* ServiceLocator::Find(std::type_index type)
{
    const auto found = Services().find(type);
    return found == Services().end() || found->second.Alive.expired() ? nullptr : found->second.Instance;
}

std::shared_ptr<void> ServiceLocator::FindOwned(std::type_index type)
{
    const auto found = Services().find(type);
    return found == Services().end() ? nullptr : found->second.Owned;
}

void ServiceLocator::Remove(std::type_index type, const void* instance)
{
    const auto found = Services().find(type);
    if (instance && found != Services().end() && found->second.Instance == instance)
    {
        const Entry keep = std::move(found->second);
        Services().erase(found);
    }
}

void ServiceLocator::Clear()
{
    const auto keep = std::exchange(Services(), {});
}

void ServiceLocator::PutBack(All services)
{
    std::swap(Services(), services); // those that go may look for others meanwhile
}

void ServiceLocator::RaiseMissing(std::type_index type)
{
    throw InvalidOperationError("Servis kayitli degil: " + ShortName(type) + ". Boot sahnesinden mi basladin?");
}
}
