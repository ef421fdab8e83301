#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Core/Meta/Profile/ProfileBadgeCatalog.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// Where the player chooses what their profile shows: three badges, and a title. Nothing is saved until it ends.
class ProfileEditor
{
public:
    enum class Tab : std::uint8_t
    {
        Badges,
        Titles
    };
    struct Host
    {
        std::function<void(const std::string& badge)> ShowTitle; // that is chosen now
        std::function<void(const std::string& text)> Tell;
        std::function<void()> Ended;
    };
    ProfileEditor(Ui::Element* sheet, Host host);

    void Begin(Tab tab); // or goes to the tab
    void End();          // and saves
    [[nodiscard]] bool IsOpen() const { return _isOpen; }
    [[nodiscard]] const std::string& Title() const { return _title; } // the badge of the one that is chosen now

private:
    using Entry = Core::Meta::BadgeEntry;

    void Bind(std::string_view button, std::function<void()> act);
    void ShowLayout() const;
    void Draw();
    void DrawSlots();
    void DrawTabs(const std::vector<Entry>& badges, const std::vector<Entry>& titles) const;
    void AddBadge(Ui::Element& in, const Entry& badge);
    void AddTitle(Ui::Element& in, const Entry& title);
    void Pin(const std::string& badge);
    void Unpin();

    Ref<Ui::Element> _sheet;
    Host _host;
    bool _isOpen = false;
    Tab _tab = Tab::Badges;
    std::size_t _slot = 0;          // the chosen one: filled, or the first that is empty
    std::vector<std::string> _pins; // badges, by slot
    std::vector<std::string> _pinsBefore;
    std::string _title; // the badge that brings it
    std::string _titleBefore;
};
}
