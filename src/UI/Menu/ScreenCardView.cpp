#include "UI/Menu/ScreenCardView.h"

#include <algorithm>
#include <tuple>
#include <vector>

#include "Core/Meta/Story/ModeLocks.h"
#include "Kit/Kit.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/SharedArea.h"
#include "Kit/TextRect.h"
#include "Kit/UiSound.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Services::MetaProgress;
using Services::SaveService;
namespace ModeLocks = Core::Meta::ModeLocks;
namespace ScreenCards = Core::Meta::ScreenCards;

namespace
{
constexpr std::int64_t ShowDelayMs = 450;
constexpr std::int64_t RoomDelayMs = 750; // the characters' room comes in later
constexpr float RingPad = 10;
constexpr float HandSize = 104;
constexpr float PanelStep = 24; // units between places that are tried
constexpr float PanelAir = 16;  // units around it, which count as covered too

// For the analytics, by card.
constexpr std::array<std::string_view, 9> Names = {"Play",   "Map",     "Characters", "Album", "Shop",
                                                   "Season", "Friends", "Profile",    "Cup"};
static_assert(Names.size() == static_cast<std::size_t>(Core::Meta::ScreenCard::Count));
static_assert(Names.size() + 1 == static_cast<std::size_t>(MenuVoice::Count)); // the first isn't a card's

float Covered(const std::vector<Rect>& things, const Rect& by)
{
    float area = 0;
    for (const Rect& thing : things)
        area += SharedArea(by, thing);
    return area;
}

// The sum of the shares: a small picture is gone where a large one only loses its edge.
float CoveredShares(const std::vector<Rect>& pictures, const Rect& by)
{
    float shares = 0;
    for (const Rect& picture : pictures)
        shares += SharedArea(by, picture) / std::max(picture.Width * picture.Height, 1.0f);
    return shares;
}
}

ScreenCardView::ScreenCardView(MenuContext& context) : _context(context)
{
    Ui::Element& root = *context.Root;
    _layer = Kit::Box(root, "screencard hidden"); // beside the sheets, over which it comes
    _ring = Kit::Box(*_layer, "screencard__ring");
    _hand = _layer->Add<HandGlyph>();
    _hand->AddClass("screencard__hand");
    _panel = Kit::Box(*_layer, "screencard__panel fit-cover");
    for (auto*& line : _lines)
        line = Kit::Text(*_panel, "", "screencard__line teach-line", true);
    root.On(
        Ui::EventKind::PointerDown, [this](Ui::UiEvent&) { Close(); }, Ui::Phase::Trickle);

    const auto end = [this]
    {
        Cancel();
        Close();
    };
    _subscriptions = {context.Nav.SheetOpened.Subscribe([this](MenuSheet& sheet) { Opened(sheet); }),
                      context.Nav.SheetClosed.Subscribe(
                          [this, end](const MenuSheet& sheet)
                          {
                              if (&sheet == _sheet)
                                  end();
                          }),
                      context.Nav.HomeShown.Subscribe(end)};
}

void ScreenCardView::Opened(MenuSheet& sheet)
{
    Cancel();
    Close();
    const auto card = sheet.Card();
    const auto& state = SaveService::State();
    if (!card || ScreenCards::Seen(state, *card) || !_context.Habits.BringsUp)
        return;
    if (card == ScreenCard::Cup && !ModeLocks::CupOpen(state, MetaProgress::Week(), MetaProgress::Config()))
        return;
    Show(sheet, *card);
}

void ScreenCardView::Show(MenuSheet& sheet, ScreenCard card)
{
    _sheet = &sheet;
    _pending = _context.Root->After(card == ScreenCard::Characters ? RoomDelayMs : ShowDelayMs,
                                    [this, &sheet, card] { ShowNow(sheet, card); });
}

void ScreenCardView::Cancel()
{
    _pending.Cancel();
    if (!_isShown)
        _sheet = nullptr;
}

void ScreenCardView::Close()
{
    if (!_isShown)
        return;
    _sheet = nullptr;
    _isShown = false;
    _bob.Cancel();
    _layer->AddClass("hidden");
}

void ScreenCardView::ShowNow(MenuSheet& sheet, ScreenCard card)
{
    if (!sheet.IsOpen() || _context.Nav.Top() != &sheet || sheet.TeachingBusy())
        return; // the next visit tries again
    if (HomeSight::IsCovered())
        return Show(sheet, card); // nobody would see it yet
    ScreenCards::Mark(SaveService::State(), card);
    SaveService::Save();
    Services::Analytics::Log("screen_card", {{"id", Names[static_cast<std::size_t>(card)]}});
    SetLines(card);
    _layer->RemoveClass("hidden");
    _layer->BringToFront();
    PointAt(sheet.CardTarget());
    _isShown = true;
    _bob = _hand->Press();
    UiSound::Voice(static_cast<MenuVoice>(static_cast<std::int32_t>(card) + 1));
}

void ScreenCardView::SetLines(ScreenCard card)
{
    const auto lines = ScreenCards::Lines(card, ModeLocks::LeagueOpen(SaveService::State()));
    for (std::size_t i = 0; i < _lines.size(); ++i)
    {
        _lines[i]->SetText(i < lines.size() ? L::T(lines[i]) : std::string());
        _lines[i]->SetClass("hidden", i >= lines.size());
    }
}

std::vector<Rect> ScreenCardView::Words() const
{
    const auto isRead = [](const Ui::TextElement* text) { return text->IsShown() && !text->Text().empty(); };
    std::vector<Rect> words;
    for (const auto* const text : _context.Root->All<Ui::TextElement>())
        if (isRead(text) && text->Parent() != _panel)
            words.push_back(TextRect(*text));
    for (auto* const button : _sheet->SheetElement()->All<Ui::Button>())
        if (button->IsShown() && std::ranges::none_of(button->All<Ui::TextElement>(), isRead))
            words.push_back(button->WorldRect());
    return words;
}

// Not those that fill the screen behind everything.
std::vector<Rect> ScreenCardView::Pictures() const
{
    constexpr float Widest = 0.6f; // of the screen
    std::vector<Rect> pictures;
    for (const auto* const element : _sheet->SheetElement()->All())
        if (const Rect place = element->WorldRect(); element->IsShown() && element->Resolved().BackgroundImage &&
                                                     place.Width < Widest * _layer->WorldRect().Width)
            pictures.push_back(place);
    return pictures;
}

// Above the target or, where that covers words, half-way or deep into it.
void ScreenCardView::PutHand(const Rect& target)
{
    constexpr int Steps = 9;
    std::vector<Rect> places;
    for (const float tip : {target.Y - RingPad, target.Center().Y, target.Bottom() - HandGlyph::PressReach})
        for (int i = 0; i < Steps; ++i) // from the middle to both ends
        {
            const float aside = target.Width * static_cast<float>((i + 1) / 2) / Steps;
            places.emplace_back(target.Center().X + (i % 2 == 0 ? -aside : aside) - HandGlyph::TipU * HandSize,
                                tip - HandSize, HandSize, HandSize + HandGlyph::PressReach);
        }
    const Rect best = std::ranges::min(places, {},
                                       [words = Words(), pictures = Pictures()](const Rect& hand)
                                       { return std::pair(Covered(words, hand), CoveredShares(pictures, hand)); });
    _hand->Set(&Ui::Style::Left, best.X);
    _hand->Set(&Ui::Style::Top, best.Y);
}

// Where it lies on the fewest words, then on the fewest pictures; of such places the one nearest to its own.
void ScreenCardView::PutPanel()
{
    if (!_isShown)
        return;
    const Rect own = _panel->WorldRect();
    const Rect screen = _layer->WorldRect();
    const Ui::Edges edges = SafeAreaPadding::Insets(_layer->Panel());
    const float side = SafeAreaPadding::SideMargin(edges);
    auto words = Words();
    for (const Ui::Element* const sign : {_ring, static_cast<Ui::Element*>(_hand)})
        if (sign->IsShown())
            words.push_back(sign->WorldRect());

    const auto costOf = [&, pictures = Pictures()](Vec2 place)
    {
        const Rect there{place.X - PanelAir, place.Y - PanelAir, own.Width + 2 * PanelAir, own.Height + 2 * PanelAir};
        return std::tuple(Covered(words, there), CoveredShares(pictures, there), Length(place - Vec2{own.X, own.Y}));
    };
    Vec2 best{own.X, own.Y};
    auto least = costOf(best);
    for (float y = edges.Top + PanelStep; y + own.Height + PanelStep <= screen.Height - edges.Bottom; y += PanelStep)
        for (float x = side; x + own.Width + side <= screen.Width; x += PanelStep)
            if (const auto cost = costOf({x, y}); cost < least)
                std::tie(least, best) = std::tuple(cost, Vec2{x, y});
    _panel->Set(&Ui::Style::Translate, {best.X - own.X - own.Width / 2, best.Y - own.Y});
    _panel->Unset(&Ui::Style::Visibility);
}

void ScreenCardView::PointAt(const Ui::Element* target)
{
    const bool isThere = target && target->IsShown() && target->WorldRect().Width > 0;
    _ring->SetClass("hidden", !isThere);
    _hand->SetClass("hidden", !isThere);
    bool isLow = true;
    if (isThere)
    {
        const Ui::Element& around = *_layer->Parent(); // the layer itself has no place before the next layout
        const Rect place = around.ToLocal(target->WorldRect());
        isLow = place.Center().Y > around.LayoutRect().Height / 2;
        _ring->Set(&Ui::Style::Left, place.X - RingPad);
        _ring->Set(&Ui::Style::Top, place.Y - RingPad);
        _ring->Set(&Ui::Style::Width, place.Width + 2 * RingPad);
        _ring->Set(&Ui::Style::Height, place.Height + 2 * RingPad);
        PutHand(place);
    }
    _panel->SetClass("screencard__panel--top", isLow);
    _panel->SetClass("screencard__panel--bottom", !isLow);
    _panel->Unset(&Ui::Style::Translate);
    _panel->Set(&Ui::Style::Visibility, Ui::Visibility::Hidden); // until its size is known
    _layer->After(0, [this] { PutPanel(); });
}
}
