#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "Base/Event.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// The game's own keyboard, for names in the player's language or for codes. It only tells what was pressed; whoever
// owns it keeps the text and says which case and page to show. While it is seen, a real keyboard writes, too.
class GameKeyboard
{
public:
    enum class Layout : std::uint8_t
    {
        Name,
        Code
    };
    GameKeyboard(Ui::Element& in, Layout layout);

    Event<char32_t> Key;              // as it stands on the key
    Event<char32_t> Written;          // on a real keyboard
    Event<const std::string&> Pasted; // where codes are typed
    Event<> Backspace;
    Event<> Space;
    Event<> Done;
    Event<> Shift;
    Event<> Digits;

    void SetCase(bool upper);
    void SetDigits(bool on); // in the first row of names
    void SetDoneReady(bool ready);

private:
    class Writer;
    struct Letter
    {
        Ui::Button* Button;
        char32_t Base;
        char32_t Current; // what it types now
    };

    Ui::Element* AddRow();
    void AddLetters(Ui::Element& row, std::string_view letters);
    Ui::Button* AddKey(Ui::Element& row, std::string_view text, float units, std::function<void()> press);
    Ui::Button* AddFunction(Ui::Element& row, std::string_view text, float units, const Event<>& event);
    void AddBackspace(Ui::Element& row, float units);
    void BuildNames();
    void BuildCodes();
    void Resize();
    void ShowLetter(const Letter& letter) const;

    Ui::Element& _root;
    bool _isEnglish;
    bool _isForCodes;
    float _units = 0;                                   // in a row, in letter keys
    std::vector<std::pair<Ui::Button*, float>> _widths; // in letter keys
    std::vector<Letter> _letters;                       // the first row first
    std::size_t _firstRow = 0;                          // how many stand in it
    Ui::Button* _shift = nullptr;
    Ui::Button* _digits = nullptr;
    Ui::Button* _done = nullptr;
    bool _isUpper = true;
};
}
