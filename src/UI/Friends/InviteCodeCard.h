#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Core/Social/InviteState.h"
#include "Kit/Showing.h"
#include "UI/Friends/CodeField.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// Where a new player types the code of who has brought them into the game. Whose code it is, and whether it still
// counts, only the backend knows: without it the card never shows.
class InviteCodeCard final : public MenuSheet
{
public:
    explicit InviteCodeCard(MenuContext& context);

    // Once, after the first name; false when there is nobody to ask. `then` runs when the card closes, whatever came of
    // it.
    bool OpenFirstRun(std::function<void()> then);
    void Open(const std::string& code, std::function<void()> then); // the code may be empty
    void Hide() override;
    void Back() override;
    [[nodiscard]] bool Blocking() const override { return _isFirst; }

private:
    using Candidate = Core::Social::InviteCandidate;
    using Reply = Core::Social::InviteEnterReply;

    bool Present(bool isFirst, std::function<void()> then);
    void Typed();
    void LookUp();
    void ShowPlayers(const std::vector<Candidate>& players);
    void ForgetPlayers();
    void Pick(const std::string& id);
    void ShowPick() const;
    void OfferGo(std::string_view text) const; // none: there is nothing to go on with
    void Confirm();
    void Answered(const Reply& reply);
    void Refuse(Core::Social::InviteWhy why);
    void Say(std::string_view status, std::string_view tone = {}) const;
    void Finish();

    CodeField _code;
    std::vector<Candidate> _players; // who has this code
    std::string _pick;               // id of one of them
    std::function<void()> _then;
    bool _isFirst = false;
    Showing _asking; // only the newest answer counts
};
}
