#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Core/Clan/ClanView.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
class ClanSheet;

// What members say to each other: messages that are ready, for all or for one of them. A bar below the talk offers the
// most fitting one; the tray that it opens holds them all.
class ClanSay
{
public:
    ClanSay(ClanSheet& sheet, Ui::Element& root);

    void Open(const std::string& to = {}); // the account it is for; empty: all, or whom a refused message was for
    void Close();
    bool Back();   // one step; false when it isn't open
    void Update(); // the bar
    void Send(std::int32_t message, const std::string& to = {});
    // Whether what nobody answered to stands in the talk, which has just been asked for.
    void Settle(bool isTalkNew);
    void Forget(); // what was said in another clan, or by another player

    using Tip = std::pair<std::int32_t, std::string>; // number and text
    [[nodiscard]] static std::vector<Tip> Tips(const Core::Clan::ClanView& view);

private:
    void Show();
    void ShowWords();
    void ShowPeople();
    void AddPerson(Ui::Element& row, const Core::Clan::ClanMemberRow& member);
    void Pick(const std::string& uid);
    void Choose(std::int32_t message);
    void Place() const;

    ClanSheet& _sheet;
    Ui::Element& _root;
    Ui::Element& _layer;
    Ui::Element& _tray;
    bool _isOpen = false;
    bool _isPicking = false; // whom it is for
    std::string _to;

    // Nobody answered to it. It may have arrived all the same, and is said again only if not.
    struct Said
    {
        std::int32_t Message;
        std::string To;
        std::int32_t TimesBefore;
        bool MustRepeat = false;
    };
    std::optional<Said> _unsure;
};
}
