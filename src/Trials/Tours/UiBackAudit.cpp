/*
 * Opens each path in the menu, goes back, and holds a snapshot from before against one from after:
 * whatever differs is a fault. Walk takes a snapshot of home, lets Try go through the paths, and
 * compares home once more at the end. Try goes each way twice, calmly with pictures and then
 * hastily, and GoBack does the pressing and comparing for both. Append writes every fault into the
 * report and the list, which Walk returns to TourEnd.
 */
#include "Trials/Tours/UiBackAudit.h"

#include <algorithm>
#include <exception>
#include <vector>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Input/Codes.h"
#include "Services/DebugShot.h"
#include "Services/GameLog.h"
#include "Services/PlayerSettings.h"
#include "Trials/KeptGame.h"
#include "Trials/Previews/SamplePlayer.h"
#include "Trials/Tours/After.h"
#include "Trials/Tours/BackPaths.h"
#include "Trials/Tours/MenuSnap.h"
#include "Trials/Tours/MenuSteps.h"
#include "Trials/Tours/Only.h"
#include "Trials/Tours/TourEnd.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
namespace
{
constexpr std::int64_t ResetMs = 900;
constexpr std::int64_t GapMs = 700;      // between two things that are open at first
constexpr std::int64_t MeasureMs = 2600; // until the camera stands still
constexpr std::int64_t NewRoomMs = 1500; // more: it learns from a bar of the music how large the character is

// How a player goes there and back.
struct Pace
{
    const char* Name; // beside the path's in the report
    std::int64_t GapMs;
    std::int64_t StayMs;
    std::int64_t BackGapMs;
};
constexpr Pace Calm{"", GapMs, 1450, 900};
constexpr Pace Hasty{" (acele)", 200, 0, 200}; // while things still slide in and out

void PressBack()
{
    // Down and up are both queued as input events, so the menu gets them the way it gets a real
    // key, and not before this returns: callers have to wait before they look.
    for (const auto what : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp})
        Application::Current().Queue({.What = what, .Key = Keys::Escape});
}

class BackTour : public std::enable_shared_from_this<BackTour>
{
public:
    explicit BackTour(MenuContext& menu) : _menu(menu) {}

    Task<TourEnd::Faults> Walk(std::vector<const BackPath*> paths)
    {
        // Keeps the tour alive across the waits: the pointer made in Run is a temporary and is
        // gone once Walk first waits. This needs the object to be owned by a shared_ptr.
        const auto self = shared_from_this();
        co_await Wait(ResetMs);
        _report = Format("# Geri donus denetimi · {0} · panel {1:0}x{2:0} birim · {3}\n", Device::Model(),
                         _menu.Root->WorldRect().Width, _menu.Root->WorldRect().Height,
                         Dates::ToText(Dates::NowMs(), "yyyy-MM-dd HH:mm", Dates::Zone::Local));
        // Before the snapshot of home, or these changes to the player would show up as a leak at
        // the end.
        Core::Meta::StoryGates::MarkIntroSeen(SamplePlayer(_menu), Services::PlayerProgress::World());
        co_await Reset();
        const MenuSnap home = MenuSnap::Take(_menu);
        for (const BackPath* const path : paths)
        {
            // One for each path, ended before the next begins, so what one path does to the game
            // isn't carried into the next.
            const KeptGame kept;
            co_await Try(*path);
        }
        co_await Reset();
        // Try compares only with the path's own base. This finds what has piled up on home over
        // all paths.
        Append("son-ana-sayfa", Marked("SIZINTI   ", home.Changes(MenuSnap::Take(_menu))));
        Finish(paths.size());
        co_return _faults;
    }

private:
    [[nodiscard]] Task<> Wait(std::int64_t ms) const { return After(*_menu.Root, ms); }

    Task<> Reset()
    {
        CloseStep(_menu);
        co_await Wait(MeasureMs);
    }

    Task<> Try(const BackPath& path)
    {
        _label = Format("{0:00}-{1}", ++_number, path.Name);
        co_await Reset();
        // The base is what lies below and must be there again afterwards; the snapshot is taken on
        // top of it.
        for (const auto& open : path.Base)
        {
            Do(open);
            co_await Wait(GapMs);
        }
        // 2600 ms on home, 4100 when a base was opened.
        co_await Wait(MeasureMs + (path.Base.empty() ? 0 : NewRoomMs));
        const MenuSnap before = MenuSnap::Take(_menu);
        Append(_label + " (once)", LayerFaults(_menu));
        co_await Shoot("a");

        for (const auto& open : path.Push)
        {
            Do(open);
            co_await Wait(Calm.GapMs);
        }
        co_await Wait(Calm.StayMs);
        auto faults = LayerFaults(_menu);
        // If nothing changed, the way back would compare equal without having tested anything, so
        // this is a fault of its own.
        if (before.Changes(MenuSnap::Take(_menu)).empty())
            faults.emplace_back("ACILMADI  ustte bir sey yok");
        Append(_label + " (ustte)", faults);
        co_await Shoot("b");
        co_await GoBack(path, before, Calm);
        co_await Shoot("c");

        // Starts where the calm return ended, with no reset between, and is held against the same
        // snapshot. After the last opening only 200 ms pass before the first step back.
        for (const auto& open : path.Push)
        {
            Do(open);
            co_await Wait(Hasty.GapMs);
        }
        co_await GoBack(path, before, Hasty);
    }

    // Once for each thing that was opened.
    Task<> GoBack(const BackPath& path, const MenuSnap& before, const Pace& pace)
    {
        // From depth 1 before to depth 3 now makes two presses, and a lobby that wasn't there
        // before makes a third. At least one is made, even if nothing seems open.
        const int sheets = _menu.Nav.Depth() - before.Depth;
        const int presses = std::max(sheets + (_menu.InLobby() && !before.Lobby), 1);
        for (int i = 0; i < presses; ++i)
        {
            // A path with its own way back uses that instead of the key, just as many times.
            path.Back ? Do(path.Back) : PressBack();
            co_await Wait(pace.BackGapMs);
        }
        co_await Wait(MeasureMs);
        auto faults = Marked("GERI DONUS", before.Changes(MenuSnap::Take(_menu)));
        std::ranges::move(LayerFaults(_menu), std::back_inserter(faults));
        // Written even without faults, so the report shows that this return was checked.
        Append(_label + pace.Name, faults, true);
    }

    // An act that throws becomes a fault under the path's label, and the tour goes on with the
    // next one.
    void Do(const BackPath::Act& act)
    {
        try
        {
            act(_menu);
        }
        catch (const std::exception& error)
        {
            Append(_label, {std::string("adim acilamadi: ") + error.what()});
        }
    }

    [[nodiscard]] Task<> Shoot(const char* part) const
    {
        // A ">" in the label becomes "-" for the file: "03-x>y" with part "a" is saved as
        // back-03-x-y-a.png.
        return Services::SaveShot("back-" + Text::Replace(_label, ">", "-") + "-" + part + ".png");
    }

    // Marks lines that exist; an empty list stays empty and so adds no fault.
    static std::vector<std::string> Marked(const char* mark, std::vector<std::string> lines)
    {
        for (std::string& line : lines)
            line = std::string(mark) + "  " + line;
        return lines;
    }

    void Append(const std::string& name, const std::vector<std::string>& lines, bool isAlways = false)
    {
        if (lines.empty() && !isAlways)
            return;
        _report += Format("## {0} ({1})\n", name, lines.size());
        for (const std::string& line : lines)
        {
            _report += "  " + line + "\n";
            // The list has no headings, so each line carries the name that the report puts above
            // its group.
            _faults.push_back(name + "  " + line);
        }
    }

    void Finish(std::size_t paths)
    {
        _report += Format("# toplam bulgu (sifir olmali): {0}\n", _faults.size());
        Files::Replace(Device::DataFile("back-audit.txt"), _report);
        Files::Replace(Device::DataFile("back-done.txt"), std::to_string(_faults.size()));
        Services::GameLog::Warn(Format("UiBackAudit: {0} durum, {1} bulgu → back-audit.txt", paths, _faults.size()));
    }

    MenuContext& _menu;
    // Held for the whole tour, around those that Walk makes for the single paths.
    const KeptGame _kept;
    int _number = 0;
    std::string _label; // of the path
    std::string _report;
    TourEnd::Faults _faults;
};
}

void UiBackAudit::Run(MenuContext& menu, const std::string& only)
{
    auto paths = AskedFor({std::span(BackPaths())}, only);
    // If no path begins with what was asked for, no tour starts and TourEnd hears nothing.
    if (paths.empty())
        return;
    TourEnd::Of(std::make_shared<BackTour>(menu)->Walk(std::move(paths)));
}
}
