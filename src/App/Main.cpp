#include "Base/Log.h"
#include "Engine/Application.h"

int main()
{
    try
    {
        Tornik::Application application({});
        application.Run();
    }
    catch (const std::exception& error)
    {
        Tornik::Log::Error(error.what());
        return 1;
    }
    return 0;
}
