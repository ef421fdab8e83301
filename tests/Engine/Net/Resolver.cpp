#include <chrono>
#include <cstring>
#include <dlfcn.h>
#include <netdb.h>
#include <thread>

// Stands before the system's resolver in this program: nobody outside is asked, and one name never gets an answer.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** result)
{
    if (std::strcmp(name, "never.example") == 0)
        std::this_thread::sleep_for(std::chrono::seconds(30));
    if (std::strcmp(name, "localhost") != 0)
        return EAI_NONAME;
    static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return system(name, service, hints, result);
}
