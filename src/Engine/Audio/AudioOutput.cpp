/*
 * Joins the mixer to the system's device and keeps the audio clock going without one. Normally the
 * device asks the mixer for sound, and Input renders the time that passes only while the device is
 * closed. Where frames are exact there is no SystemSound: Input does the rendering and can feed a
 * recording.
 */
#include "Engine/Audio/AudioOutput.h"

#include <SDL2/SDL.h>
#include <array>

#include "Base/Errors.h"
#include "Engine/Application.h"
#include "Engine/Audio/SoundRecording.h"
#include "Engine/Clock.h"

namespace Tornik
{
AudioOutput::AudioOutput(Application& application) : _application(application)
{
    application.AddPart(*this);
    if (Clock::IsExact())
        return;
    // Holds its own share of the mixer, because the sound thread can outlive this object when the
    // device is slow to close.
    _system = std::make_unique<SystemSound>([mixer = _mixer](std::span<float> samples) { mixer->Render(samples); });
    _system->SetPaused(application.IsPaused());
    _systemEvents = application.SystemEvent.Subscribe([this](const SDL_Event& event) { OnSystemEvent(event); });
    _pauses = application.PauseChanged.Subscribe([this](bool paused) { _system->SetPaused(paused); });
}

AudioOutput::~AudioOutput()
{
    _system.reset();
    _application.RemovePart(*this);
}

void AudioOutput::RecordTo(const std::string& path)
{
    if (!Clock::IsExact())
        throw InvalidOperationError("only an unattended run can be recorded");
    _recording = std::make_unique<SoundRecording>(path);
}

void AudioOutput::OnSystemEvent(const SDL_Event& event)
{
    // For a removed device, which is the number it was opened under, so Lost can compare it.
    if (event.type == SDL_AUDIODEVICEREMOVED && !event.adevice.iscapture)
        _system->Lost(event.adevice.which);
    else if (event.type == SDL_AUDIODEVICEADDED && !event.adevice.iscapture)
        _system->TryNow();
}

void AudioOutput::Input(std::span<const InputEvent>, const FrameTime& time)
{
    if (_application.IsPaused())
        return;
    constexpr float longest = 0.25f; // seconds; who was away for hours doesn't wait for all that nobody heard
    // A frame of 0.01 seconds adds 480 frames of sound, and no frame adds more than 12000.
    _silentFrames += static_cast<double>(std::min(time.RealDelta, longest)) * AudioMixer::Frequency;
    // WhileClosed keeps a device from starting meanwhile, so two threads never render at once.
    _system ? _system->WhileClosed([this] { RenderUnheard(); }) : RenderUnheard();
    // The device has rendered this time itself; kept, it would be rendered again after the device
    // closes.
    if (HasDevice())
        _silentFrames = 0;
}

void AudioOutput::RenderUnheard()
{
    constexpr std::size_t most = 512; // frames at a time
    std::array<float, most * AudioMixer::Channels> unheard{};
    while (_silentFrames >= 1)
    {
        // 800.5 frames due are rendered as 512 and 288, and the half waits for the next Input.
        const auto frames = std::min(static_cast<std::size_t>(_silentFrames), most);
        const auto part = std::span(unheard).first(frames * AudioMixer::Channels);
        _mixer->Render(part);
        if (_recording)
            _recording->Write(part);
        _silentFrames -= static_cast<double>(frames);
    }
}
}
