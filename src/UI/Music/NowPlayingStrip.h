#pragma once

#include <array>
#include <functional>

#include "Base/Event.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::Services::Audio
{
class AudioDirector;
}

namespace Tornik::UI
{
// A strip of tape on the home screen that rolls out when a song begins, tells its name and the next one's, and rolls in
// again.
class NowPlayingStrip
{
public:
    static constexpr double SlideSeconds = 0.4; // as the style sheet has it
    static constexpr double UpSeconds = 7.4;

    // It waits while `isBusy` says so.
    NowPlayingStrip(Ui::Element& root, std::function<bool()> isBusy);

    void Show();     // as soon as it may
    void MakeRoom(); // rolls in at once, to come again

private:
    static constexpr std::size_t Copies = 3; // of the line, so that it never ends
    static constexpr std::size_t Parts = 7;

    void Follow();
    void RollOut();
    void Step();

    Ref<Ui::Element> _strip;
    Ui::Element* _run = nullptr;
    std::array<std::array<Ui::Label*, Parts>, Copies> _lines{};
    std::function<bool()> _isBusy;
    Ref<Services::Audio::AudioDirector> _audio;
    double _shownAt = 0; // real time
    Ui::Job _follow;     // while it is to come
    Ui::Job _step;
    Subscription _songs;
};
}
