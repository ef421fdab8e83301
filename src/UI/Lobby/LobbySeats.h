#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Core/Clan/ClanBadge.h"
#include "Core/Net/RoomMessages.h"
#include "Core/Net/SeatLayout.h"
#include "Engine/Ui/Controls.h"
#include "Runner/RunnerOutfit.h"

namespace Tornik::Services::Net
{
struct NetPeer;
class NetService;
}

namespace Tornik::UI
{
class ClanFlagView;
class LobbyScreen;
struct MenuContext;

// The seats of the room: who stands on the start line, the plates with their names above them, and see-through runners
// where somebody is still missing.
class LobbySeats
{
public:
    static constexpr std::size_t Most = Core::SeatLayout::MostSeats; // of the stage; rooms of today fill half

    LobbySeats(MenuContext& context, LobbyScreen& lobby, Ui::Element& root);

    void Reset(); // everybody is dressed anew
    void Refresh();
    void Follow(); // the characters, after the camera has moved

    void KeepWithin(float left, float right) { _within = {left, right}; } // the part of the screen without a notch

    // What else lies on the screen must leave them room.
    [[nodiscard]] float TopBarBottom() const;
    [[nodiscard]] Vec2 LargestPlate() const;

private:
    using NetPeer = Services::Net::NetPeer;
    using RoomBot = Core::Net::RoomBot;

    struct Ghost
    {
        std::string Label{};
        std::int32_t Face = -1; // of whom is awaited
        bool HasPlus = false;
    };
    // What a seat shows.
    struct View
    {
        std::string Nick{}; // none: no plate
        std::string Who{};
        std::int32_t League = -1;  // -1: no emblem
        std::int32_t Element = -1; // on the stage; -1: nobody
        std::int64_t Look = -1;    // another number whenever it is dressed otherwise
        std::function<Runner::RunnerOutfit()> Outfit{};
        std::optional<bool> IsReady{}; // none: nobody asks
        std::optional<Ghost> Empty{};
        const Core::Clan::ClanBadge* Clan = nullptr;
        bool IsMe = false;
        bool IsHost = false;
        bool IsPale = false;
    };
    struct Seat
    {
        Ui::Button* Plate = nullptr;
        Ui::Label* Nick = nullptr;
        Ui::Label* Who = nullptr;
        Ui::Element* League = nullptr;
        Ui::Label* Host = nullptr;
        Ui::Label* State = nullptr;
        Ui::Label* Me = nullptr;
        ClanFlagView* Flag = nullptr;
        std::string Frame; // the class of the clan's colour
        Ui::Button* Ghost = nullptr;
        Ui::Element* Face = nullptr;
        Ui::Element* Plus = nullptr;
        Ui::Label* Label = nullptr;

        std::int32_t Element = -1; // as it is dressed
        std::int64_t Look = NotDressed;
        std::array<float, 5> Place{}; // of the plate and what lies under it
    };
    static constexpr std::int64_t NotDressed = std::numeric_limits<std::int64_t>::min();

    void Build(Ui::Element& layer, std::size_t index);
    [[nodiscard]] std::int32_t SeatCount() const;
    [[nodiscard]] std::vector<std::int32_t> ComingBots(std::int32_t seats) const;
    [[nodiscard]] View Look(std::size_t seat, const std::vector<std::int32_t>& bots) const;
    [[nodiscard]] View OfPeer(const NetPeer& peer, bool isFirst) const;
    [[nodiscard]] static View OfPlayer();
    [[nodiscard]] static View OfHiddenBot(const RoomBot& bot);
    [[nodiscard]] View OfBot(std::int32_t element) const;
    [[nodiscard]] View OfNobody(std::size_t free) const;
    void Draw(Seat& seat, const View& view) const;
    void DrawClan(Seat& seat, const Core::Clan::ClanBadge* clan) const;
    void Dress(std::int32_t index, const View& view);
    void CheerReady(std::int32_t index);
    void NoticeRoom();
    void Announce();
    void TapPlate(std::int32_t index);
    void TapGhost() const;
    void FitPlates();
    void Place(std::int32_t index, Seat& seat) const;
    [[nodiscard]] float PlateBottom(const Seat& seat, Vec2 head) const;
    [[nodiscard]] float PlateX(const Seat& seat, float headX) const;

    MenuContext& _context;
    LobbyScreen& _lobby;
    Services::Net::NetService& _net;
    Ref<Ui::Element> _layer;
    std::array<Seat, Most> _seats;
    std::vector<Ref<Ui::Element>> _topBar;
    std::vector<std::shared_ptr<NetPeer>> _people; // the first seats are theirs
    std::int32_t _count = -1;
    float _widestPlate = 0;
    std::array<float, 2> _within{0, std::numeric_limits<float>::infinity()};
    std::string _room; // which the next two are about; empty outside of one
    std::set<std::string> _ready;
    std::map<std::string, std::string> _seen; // names by id
};
}
