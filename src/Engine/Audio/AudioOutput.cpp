#include "Engine/Audio/AudioOutput.h"

#include <SDL2/SDL.h>
#include <array>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Engine/Application.h"
#include "Engine/Audio/SoundRecording.h"
#include "Engine/Clock.h"

namespace Tornik
{
namespace
{
constexpr Uint16 BufferFrames = 512; // 11 ms

void Fill(void* mixer, Uint8* buffer, int bytes)
{
    static_cast<AudioMixer*>(mixer)->Render(
        {reinterpret_cast<float*>(buffer), static_cast<std::size_t>(bytes) / sizeof(float)});
}
}

AudioOutput::AudioOutput(Application& application) : _application(application)
{
    application.AddPart(*this);
    if (Clock::IsExact())
        return;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0)
    {
        Log::Warning(std::string("No sound: ") + SDL_GetError());
        return;
    }
    _hasSystem = true;
    _systemEvents = application.SystemEvent.Subscribe([this](const SDL_Event& event) { OnSystemEvent(event); });
    _pauses = application.PauseChanged.Subscribe([this](bool paused) { SDL_PauseAudioDevice(_device, paused); });
    Open();
}

AudioOutput::~AudioOutput()
{
    Close();
    if (_hasSystem)
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    _application.RemovePart(*this);
}

void AudioOutput::RecordTo(const std::string& path)
{
    if (!Clock::IsExact())
        throw InvalidOperationError("only an unattended run can be recorded");
    _recording = std::make_unique<SoundRecording>(path);
}

void AudioOutput::Open()
{
    SDL_AudioSpec wanted{};
    wanted.freq = AudioMixer::Frequency;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = AudioMixer::Channels;
    wanted.samples = BufferFrames;
    wanted.callback = Fill;
    wanted.userdata = &_mixer;
    _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (_device == 0)
        Log::Warning(std::string("No sound: ") + SDL_GetError());
    SDL_PauseAudioDevice(_device, _application.IsPaused());
}

void AudioOutput::Close()
{
    if (_device != 0)
        SDL_CloseAudioDevice(std::exchange(_device, 0));
}

// Whoever pulls out the headphones hears the speakers.
void AudioOutput::OnSystemEvent(const SDL_Event& event)
{
    const bool isOutput = !event.adevice.iscapture;
    if (event.type == SDL_AUDIODEVICEREMOVED && isOutput && event.adevice.which == _device)
    {
        Close();
        Open();
    }
    else if (event.type == SDL_AUDIODEVICEADDED && isOutput && _device == 0)
        Open();
}

void AudioOutput::Input(std::span<const InputEvent>, const FrameTime& time)
{
    if (_device != 0 || _application.IsPaused())
        return;
    constexpr float longest = 0.25f; // seconds; who was away for hours doesn't wait for all that nobody heard
    _silentFrames += static_cast<double>(std::min(time.RealDelta, longest)) * AudioMixer::Frequency;
    std::array<float, BufferFrames * AudioMixer::Channels> unheard{};
    while (_silentFrames >= 1)
    {
        const auto frames = std::min(static_cast<std::size_t>(_silentFrames), std::size_t{BufferFrames});
        const auto part = std::span(unheard).first(frames * AudioMixer::Channels);
        _mixer.Render(part);
        if (_recording)
            _recording->Write(part);
        _silentFrames -= static_cast<double>(frames);
    }
}
}
