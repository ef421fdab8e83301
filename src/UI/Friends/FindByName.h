#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "Core/Social/PlayerCard.h"
#include "Engine/Ui/Controls.h"
#include "Kit/QuickTaps.h"
#include "Kit/Showing.h"
#include "Kit/WhenReleased.h"
#include "UI/Friends/FriendRowView.h"

namespace Tornik::UI
{
struct MenuContext;

// Over the friends' sheet: write a part of a name, and see who is called so.
class FindByName
{
public:
    static constexpr std::int64_t SearchDelayMs = 350; // without another letter

    // `isNew`: the player may still name who has brought them.
    FindByName(MenuContext& context, const Ui::Element& sheet, std::function<bool()> isNew);

    void Open(std::string_view name = {});
    void Close();
    [[nodiscard]] bool IsOpen() const { return _layer && !_layer->HasClass("hidden"); }
    void Refresh(); // after the lists of friends have changed

private:
    struct Row
    {
        Core::Social::PlayerCard Player;
        FriendRowView View;
    };

    void Search();
    void ShowResults(const std::vector<Core::Social::PlayerCard>& players);
    void Fill(Row& row);
    void Begin(std::string_view hint = {}); // of the results: a note, and what there is to say
    void MakeRoomForKeyboard();

    MenuContext& _context;
    std::function<bool()> _isNew;
    Ref<Ui::Element> _layer;
    Ref<Ui::Element> _panel;
    Ref<Ui::TextField> _query;
    Ref<Ui::ScrollView> _results;
    std::vector<Row> _rows;
    QuickTaps _taps;
    WhenReleased _whenReleased;
    Showing _asking; // only the newest answer counts
    Ui::Job _search;
};
}
