#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>

#include "Base/Errors.h"

namespace Tornik::Services
{
// The one place where services find each other, by the type under which they were registered: an interface, or a class
// of its own. At most one a type; a later one takes its place. Whoever can do without asks with TryGet.
class ServiceLocator
{
public:
    // A service that lives for as long as it is registered.
    template <typename T>
    static void Register(std::shared_ptr<T> instance)
    {
        if (!instance)
            throw ArgumentNullError("there is no service to register", "instance");
        T* target = instance.get();
        Put(typeid(T), {target, instance, instance});
    }
    // One that belongs to somebody else, such as a component. Once it is gone, it isn't found any more.
    template <typename T>
    requires requires(T& t) { t.weak_from_this(); }
    static void Register(T& instance) { Put(typeid(T), {&instance, nullptr, instance.weak_from_this()}); }

    template <typename T>
    [[nodiscard]] static T& Get()
    {
        if (T* found = TryGet<T>())
            return *found;
        RaiseMissing(typeid(T));
    }
    template <typename T>
    [[nodiscard]] static T* TryGet()
    {
        return static_cast<T*>(Find(typeid(T)));
    }
    // To keep for longer than a call; none for a service that belongs to somebody else.
    template <typename T>
    [[nodiscard]] static std::shared_ptr<T> TryGetShared()
    {
        return std::static_pointer_cast<T>(FindOwned(typeid(T)));
    }
    // Only when it is this one that is registered.
    template <typename T>
    static void Unregister(const T* instance)
    {
        Remove(typeid(T), instance);
    }
    static void Clear();

    // All that are registered, to be put back after others were tried.
    struct Entry
    {
        void* Instance = nullptr;
        std::shared_ptr<void> Owned;
        std::weak_ptr<const void> Alive;
    };
    using All = std::map<std::type_index, Entry>;
    [[nodiscard]] static All Kept() { return Services(); }
    static void PutBack(All services);

private:
    static void Put(std::type_index type, Entry entry);
    static void* Find(std::type_index type);
    static std::shared_ptr<void> FindOwned(std::type_index type);
    static void Remove(std::type_index type, const void* instance);
    [[noreturn]] static void RaiseMissing(std::type_index type);
    static All& Services();
};
}
