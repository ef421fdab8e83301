/*
 * Waits for the end of the frame, then saves the application's picture as a PNG.
 */
#include "Services/DebugShot.h"

#include <exception>

#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Waits.h"
#include "Services/GameLog.h"

namespace Tornik::Services
{
// Takes the name by value, since the coroutine may go on after the caller's string is gone.
Task<> SaveShot(std::string file)
{
    co_await EndOfFrame();
    try
    {
        Application::Current().Capture().SavePng(Device::DataFile(file));
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(file + " yazilamadi: " + error.what());
    }
}
}
