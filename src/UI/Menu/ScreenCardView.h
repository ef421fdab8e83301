#pragma once

#include <array>
#include <vector>

#include "Base/Event.h"
#include "Core/Meta/Story/ScreenCards.h"
#include "Engine/Ui/Controls.h"
#include "Kit/Painted/HandGlyph.h"

namespace Tornik::UI
{
struct MenuContext;
class MenuSheet;

// The first time that a sheet opens, a card says in a few words what it is for, and a hand shows where to begin. Any
// tap closes it and still reaches what lies below. Sheets that have one say so by MenuSheet::Card.
class ScreenCardView
{
public:
    explicit ScreenCardView(MenuContext& context);
    [[nodiscard]] bool Showing() const { return _isShown; }
    void Show(MenuSheet& sheet, Core::Meta::ScreenCard card); // soon, whether it has been seen or not

private:
    using ScreenCard = Core::Meta::ScreenCard;

    void Opened(MenuSheet& sheet);
    void ShowNow(MenuSheet& sheet, ScreenCard card);
    void SetLines(ScreenCard card);
    void PointAt(const Ui::Element* target);
    void PutHand(const Rect& target);
    void PutPanel();
    [[nodiscard]] std::vector<Rect> Pictures() const;
    [[nodiscard]] std::vector<Rect> Words() const; // on the screen, and buttons without any
    void Cancel();
    void Close();

    MenuContext& _context;
    Ref<Ui::Element> _layer;
    Ui::Element* _ring;
    HandGlyph* _hand;
    Ui::Element* _panel;
    std::array<Ui::Label*, 2> _lines{};
    Ui::Job _pending;
    Ui::Job _bob;
    const MenuSheet* _sheet = nullptr; // of the card that shows or is about to
    bool _isShown = false;
    std::array<Subscription, 3> _subscriptions;
};
}
