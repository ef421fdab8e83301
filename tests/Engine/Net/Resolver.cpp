#include <chrono>
#include <cstring>
#include <dlfcn.h>
#include <netdb.h>
#include <thread>

// Stands before the system's resolver in this program: nobody outside is asked, one name never gets an answer, and
// localhost has two addresses on every machine. At the first one no test serves anybody.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** result)
{
    if (std::strcmp(name, "never.example") == 0)
        std::this_thread::sleep_for(std::chrono::seconds(30));
    if (std::strcmp(name, "localhost") != 0)
        return EAI_NONAME;
    static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    addrinfo* second = nullptr;
    if (const int error = system("127.0.0.1", service, hints, &second); error != 0)
        return error;
    if (system("::1", service, hints, result) != 0)
        *result = nullptr;
    addrinfo** end = result;
    while (*end)
        end = &(*end)->ai_next;
    *end = second;
    return 0;
}
