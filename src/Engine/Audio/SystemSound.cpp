/*
 * Opens, runs and closes the sound device on a thread of its own, so a slow sound server doesn't
 * hold up the frames. The other methods set flags in Shared under its mutex and wake the thread;
 * Run acts on them and tries again after a rest while no device is open. An open device calls Fill
 * for its samples. Object and thread both own Shared, so either may go first.
 */
#include "Engine/Audio/SystemSound.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <pthread.h>
#include <thread>
#include <utility>

#include "Base/Log.h"
#include "Engine/Audio/AudioMixer.h"

namespace Tornik
{
namespace
{
constexpr Uint16 BufferFrames = 512; // 11 ms
constexpr int BetweenTries = 5;      // seconds, and so much more after each
constexpr int MostBetweenTries = 60;
constexpr auto MostPatience = std::chrono::milliseconds(500); // with a server that doesn't let go of the device
}

// Fill needs no lock: it is set before the thread starts and cleared after the device is closed.
// Device is written by the sound thread alone, under the mutex, so that thread may read it
// without.
struct SystemSound::Shared
{
    explicit Shared(Render render) : Fill(std::move(render)) {}

    Render Fill;
    bool HasSystem = false; // the thread's own
    std::mutex Mutex;       // of what follows
    std::condition_variable Changed;
    SDL_AudioDeviceID Device = 0;
    bool IsLost = false;
    bool IsPaused = false;
    bool IsWanted = true;
    bool IsDue = true; // another try
    bool HasEnded = false;
    int Tries = 0; // in vain

    void Open();
    void Close();
};

void SystemSound::Shared::Open()
{
    // Devices that are there already are no reason to try again at once: one that is taken would be tried without end.
    SDL_EventState(SDL_AUDIODEVICEADDED, SDL_IGNORE);
    HasSystem = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0; // by the servers that are there now
    SDL_EventState(SDL_AUDIODEVICEADDED, SDL_ENABLE);
    SDL_AudioSpec wanted{};
    wanted.freq = AudioMixer::Frequency;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = AudioMixer::Channels;
    wanted.samples = BufferFrames;
    // The size comes in bytes: 512 stereo frames are 4096 bytes, or 1024 floats.
    wanted.callback = [](void* shared, Uint8* buffer, int bytes)
    {
        static_cast<Shared*>(shared)->Fill(
            {reinterpret_cast<float*>(buffer), static_cast<std::size_t>(bytes) / sizeof(float)});
    };
    wanted.userdata = this;
    // The last 0 allows no other format, so SDL converts for the device and the mixer keeps its
    // own.
    const SDL_AudioDeviceID device =
        HasSystem ? SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0) : 0; // silent at first
    // Locked only now, as opening can take long and the main thread needs the mutex in each frame.
    const std::lock_guard lock(Mutex);
    Device = device;
    IsLost = false;
    Tries = device == 0 ? Tries + 1 : 0;
    // Only the first failure in a row is logged.
    if (Tries == 1)
        Log::Warning(std::string("No sound: ") + SDL_GetError());
}

void SystemSound::Shared::Close()
{
    // Waits for a running callback to end. Only then may Device become 0, which lets WhileClosed
    // render.
    if (Device != 0)
        SDL_CloseAudioDevice(Device);
    // One quit for each start that succeeded, since SDL counts them.
    if (std::exchange(HasSystem, false))
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    const std::lock_guard lock(Mutex);
    Device = 0;
}

SystemSound::SystemSound(Render render) : _shared(std::make_shared<Shared>(std::move(render)))
{
    // Captures the shared state and not this, as the detached thread may outlive the object.
    std::thread thread([shared = _shared] { Run(shared); });
    pthread_setname_np(thread.native_handle(), "TornikSound");
    thread.detach();
}

SystemSound::~SystemSound()
{
    std::unique_lock lock(_shared->Mutex);
    _shared->IsWanted = false;
    _shared->Changed.notify_all();
    // Gives up after MostPatience; the thread then finishes alone with its share of the state.
    _shared->Changed.wait_for(lock, MostPatience, [this] { return _shared->HasEnded; });
}

void SystemSound::Run(const std::shared_ptr<Shared>& shared)
{
    std::unique_lock lock(shared->Mutex);
    while (shared->IsWanted)
    {
        const bool isOpen = shared->Device != 0 && !shared->IsLost;
        // Uses up the request, so being woken for a pause doesn't cause another try.
        if (!isOpen && std::exchange(shared->IsDue, false))
        {
            // Unlocked, because Close and Open take the mutex themselves and may be slow.
            lock.unlock();
            shared->Close();
            shared->Open();
            lock.lock();
        }
        // Also starts a device just opened, which is silent until now. The lock is held, so it
        // can't start in the middle of WhileClosed.
        if (shared->Device != 0)
            SDL_PauseAudioDevice(shared->Device, shared->IsPaused);
        // The rest grows with each failure: 5, 10, 15 seconds, up to 60 from the twelfth on.
        const std::chrono::seconds rest(std::min(BetweenTries * std::max(shared->Tries, 1), MostBetweenTries));
        // IsWanted is asked again because it may have changed while the lock was open, and that
        // wake-up would have been missed.
        if (shared->IsWanted && shared->Changed.wait_for(lock, rest) == std::cv_status::timeout)
            shared->IsDue = true;
    }
    lock.unlock();
    shared->Close();
    // Lets go of what the callback holds before HasEnded is reported.
    shared->Fill = nullptr; // nobody asks for it any more
    // Frees what SDL keeps for this thread, which SDL didn't start itself.
    SDL_TLSCleanup();
    lock.lock();
    shared->HasEnded = true;
    shared->Changed.notify_all();
}

bool SystemSound::IsOpen() const
{
    const std::lock_guard lock(_shared->Mutex);
    return _shared->Device != 0;
}

void SystemSound::SetPaused(bool paused)
{
    const std::lock_guard lock(_shared->Mutex);
    _shared->IsPaused = paused;
    _shared->Changed.notify_all();
}

void SystemSound::Lost(std::uint32_t device)
{
    const std::lock_guard lock(_shared->Mutex);
    // A late notice about a device already replaced changes nothing.
    if (device != _shared->Device)
        return;
    _shared->IsLost = _shared->IsDue = true; // whoever pulls out the headphones hears the speakers
    _shared->Changed.notify_all();
}

void SystemSound::TryNow()
{
    const std::lock_guard lock(_shared->Mutex);
    _shared->IsDue = true;
    _shared->Changed.notify_all();
}

void SystemSound::WhileClosed(const std::function<void()>& work)
{
    // Held during the work, so no device can start meanwhile. The work must not call this object's
    // other methods: they take the same mutex.
    const std::lock_guard lock(_shared->Mutex);
    if (_shared->Device == 0)
        work();
}
}
