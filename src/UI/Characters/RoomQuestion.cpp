#include "UI/Characters/RoomQuestion.h"

#include <utility>

#include "Kit/Kit.h"

namespace Tornik::UI
{
RoomQuestion::RoomQuestion(Ui::Element& sheet) : _sheet(sheet)
{
    if (auto* const ok = sheet.Find<Ui::Button>("room-modal-ok"))
        Kit::OnClick(*ok,
                     [this]
                     {
                         const auto act = std::move(_act);
                         Close();
                         if (act)
                             act();
                     });
    if (auto* const cancel = sheet.Find<Ui::Button>("room-modal-cancel"))
        Kit::OnClick(*cancel, [this] { Close(); });
}

void RoomQuestion::Ask(std::string_view title, std::string_view text, std::string_view answer, bool canAnswer,
                       std::function<void()> act)
{
    Kit::SetText(_sheet, "room-modal-title", title);
    Kit::SetText(_sheet, "room-modal-text", text);
    SetAnswer(answer, canAnswer);
    _act = std::move(act);
    Kit::SetHidden(_sheet, "room-modal", false);
}

void RoomQuestion::SetAnswer(std::string_view answer, bool canAnswer) const
{
    if (auto* const ok = _sheet.Find<Ui::Button>("room-modal-ok"))
    {
        ok->SetText(answer);
        ok->SetEnabled(canAnswer);
    }
}

void RoomQuestion::Close()
{
    _act = nullptr;
    Kit::SetHidden(_sheet, "room-modal", true);
    if (auto* const choices = Choices())
        choices->Clear();
}

bool RoomQuestion::IsOpen() const
{
    const auto* const card = _sheet.Find("room-modal");
    return card && !card->HasClass("hidden");
}
}
