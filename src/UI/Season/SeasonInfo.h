#pragma once

#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
// The page that tells how a season's points come, and when it ends.
class SeasonInfo
{
public:
    explicit SeasonInfo(Ui::Element& sheet);

    void OpenOnce(); // a season; who is new here reads the season's card first
    [[nodiscard]] bool IsOpen() const;
    void Open();
    void Close();

private:
    void ShowTiles() const;
    void ShowNotes() const;

    Ui::Element& _sheet;
};
}
