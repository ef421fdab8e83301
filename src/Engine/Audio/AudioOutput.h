#pragma once

#include <memory>
#include <string>

#include "Base/Event.h"
#include "Engine/Audio/AudioMixer.h"
#include "Engine/Audio/SystemSound.h"
#include "Engine/FrameParts.h"

union SDL_Event;

namespace Tornik
{
class Application;

// Lets the mixer be heard. Without a device, and where frames are exact, it is the frames that move the audio clock:
// everything goes on as if somebody listened.
class AudioOutput final : public IFramePart
{
public:
    explicit AudioOutput(Application& application);
    ~AudioOutput() override;

    [[nodiscard]] AudioMixer& Mixer() { return *_mixer; }
    [[nodiscard]] bool HasDevice() const { return _system && _system->IsOpen(); }
    // Writes what a device would play into a WAV file, from now to the end. Only where frames are exact.
    void RecordTo(const std::string& path);

    void Input(std::span<const InputEvent> events, const FrameTime& time) override;

private:
    void OnSystemEvent(const SDL_Event& event);
    void RenderUnheard();

    Application& _application;
    const std::shared_ptr<AudioMixer> _mixer = std::make_shared<AudioMixer>();
    std::unique_ptr<SystemSound> _system; // none where frames are exact
    double _silentFrames = 0;             // due without a device
    std::unique_ptr<class SoundRecording> _recording;
    Subscription _systemEvents;
    Subscription _pauses;
};
}
