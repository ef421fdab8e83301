#include "UI/Lobby/RejoinCard.h"

#include <algorithm>
#include <utility>

#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/LevelText.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "UI/Lobby/FloatingCard.h"
#include "UI/Lobby/RoomText.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Core::Modes::LobbyMode;
using Services::Net::NetService;

RejoinCard::RejoinCard(MenuContext& context) : _context(context), _card(context.Root->Find("rejoin-card"))
{
    if (!_card)
        return;
    if (auto* const go = _card->Find<Ui::Button>("rejoin-go"))
        Kit::OnClick(*go, [this] { Accept(); });
    if (auto* const no = _card->Find<Ui::Button>("rejoin-no"))
        Kit::OnClick(*no, [this] { Decline(); });
}

bool RejoinCard::Start()
{
    if (!_card || !_context.Net->ProbeRejoin())
    {
        Ended();
        return false;
    }
    _isActive = true;
    Render(_context.Net->Offer());
    return true;
}

void RejoinCard::Frame()
{
    if (!_isActive)
        return;
    const Offer offer = _context.Net->Offer();
    if (offer == Offer::None)
    {
        Hide();
        Ended();
    }
    else
    {
        if (offer != _shown)
            Render(offer);
        MakeRoom();
    }
}

// Whoever looks at something else sees it again when that closes. The plate above it may still be on its way in.
void RejoinCard::MakeRoom()
{
    const bool isAway = _context.IsBusy() || HomeSight::IsCovered();
    if (isAway)
        _card->AddClass("hidden");
    else if (_card->HasClass("hidden"))
        FloatingCard::SlideIn(*_card, *_context.Root);
    else
        FloatingCard::Place(*_card, *_context.Root);
}

void RejoinCard::Render(Offer offer)
{
    _shown = offer;
    const auto& record = _context.Net->OfferRecord();
    if (!record)
        return;
    const bool isReady = offer == Offer::Ready;
    Kit::SetText(*_card, "rejoin-title", L::T("Yarışın sürüyor"));
    Kit::SetText(*_card, "rejoin-sub", isReady ? ModeLine(*record) : L::T("bağlanılıyor…"));
    if (auto* const go = _card->Find("rejoin-go"))
        go->SetEnabled(isReady);
    const auto& elements = record->Start.Elements;
    const auto seat = std::clamp<std::ptrdiff_t>(record->Slot, 0, std::ssize(elements) - 1);
    Portrait::SetFace(_card->Find("rejoin-face"), elements[static_cast<std::size_t>(seat)]);
}

std::string RejoinCard::ModeLine(const Core::Net::RejoinRecord& record)
{
    const std::string mode = record.Series
                                 ? L::F("{0}. yarış / {1}", record.SeriesRaceAtStart + 1, record.Series->Plan.Races())
                                 : L::T(record.Mode == LobbyMode::Public ? "Lig"
                                        : record.Mode == LobbyMode::Cup  ? "Kupa"
                                                                         : "Dostluk");
    const std::string title = LevelText::Title({record.Start.World, record.Start.Level, true});
    return title.empty() ? mode : mode + " · " + title;
}

void RejoinCard::Accept()
{
    if (_context.Net->Offer() != Offer::Ready)
        return;
    Hide();
    _context.Net->AcceptRejoin();
}

void RejoinCard::Decline()
{
    Hide();
    _context.Net->DeclineRejoin();
    Ended();
}

void RejoinCard::Hide()
{
    _isActive = false;
    _card->AddClass("hidden");
}

// What came of a race that the player isn't in any more.
void RejoinCard::Ended() const
{
    const std::string notice = std::exchange(NetService::PendingNotice, std::nullopt).value_or("");
    _context.Toast(RoomText::RaceExit(notice, Services::MetaProgress::ApplyPendingRatingPenalty()));
}
}
