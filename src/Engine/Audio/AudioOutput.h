#pragma once

#include <memory>
#include <string>

#include "Base/Event.h"
#include "Engine/Audio/AudioMixer.h"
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

    [[nodiscard]] AudioMixer& Mixer() { return _mixer; }
    [[nodiscard]] bool HasDevice() const { return _device != 0; }
    // Writes what a device would play into a WAV file, from now to the end. Only where frames are exact.
    void RecordTo(const std::string& path);

    void Input(std::span<const InputEvent> events, const FrameTime& time) override;

private:
    void Open();
    void Close();
    void OnSystemEvent(const SDL_Event& event);

    Application& _application;
    AudioMixer _mixer;
    bool _hasSystem = false;
    std::uint32_t _device = 0;
    double _silentFrames = 0; // due without a device
    std::unique_ptr<class SoundRecording> _recording;
    Subscription _systemEvents;
    Subscription _pauses;
};
}
