/*
 * Builds rows of keys and turns both their taps and real typing into events, without keeping a
 * text itself. A Writer is the root of the keys and receives key presses, written text and pastes;
 * the buttons fire `Key` or the event of their function. Widths are kept in letter units and
 * become panel units in Resize whenever the geometry changes. SetCase and SetDigits only relabel
 * the letters, but as a key sends what stands on it, they also decide what is typed.
 */
#include "Kit/GameKeyboard.h"

#include <utility>

#include "Base/Text.h"
#include "Core/Social/KeyboardLayout.h"
#include "Engine/Device/Device.h"
#include "Engine/Input/Codes.h"
#include "Engine/Ui/Commands.h"
#include "Engine/Ui/Panel.h"
#include "Kit/Kit.h"
#include "Services/Input/GamepadReader.h"
#include "Services/L.h"

namespace Tornik::UI
{
namespace Keys = Core::Social::KeyboardLayout;

namespace
{
constexpr float Gap = 6; // panel units, on both sides of a key

std::string TextOf(char32_t c)
{
    std::string text;
    Text::AppendCodePoint(text, c);
    return text;
}
}

// Holds the keys, and the focus for as long as nobody else wants it.
class GameKeyboard::Writer final : public Ui::Element
{
public:
    explicit Writer(const GameKeyboard& keyboard) : Element("kb"), _keyboard(keyboard)
    {
        Every(0,
              [this]
              {
                  if (!IsShown())
                      return;
                  // Takes the focus only when the panel has none, so a text field elsewhere keeps
                  // it.
                  if (!Panel()->Focused())
                      Focus();
                  if (Services::GamepadReader::Latches().PausePressed) // wherever the ring is
                      _keyboard.Done();
              });
    }

private:
    [[nodiscard]] bool IsFocusable() const override { return true; }

    void Write(std::string_view text, bool isFinished) override
    {
        // Text that is still being composed, as with an input method, is left out until it is
        // finished.
        if (!isFinished)
            return;
        // FocusNavigator looks for this class on the focused element and then leaves the real
        // keyboard's arrows and submit alone.
        AddClass(Writing);
        for (const char32_t c : Text::CodePoints(text))
            c == ' ' ? _keyboard.Space() : _keyboard.Written(c);
    }

    void Handle(Ui::UiEvent& event) override
    {
        if (event.Kind != Ui::EventKind::KeyDown)
            return;
        const bool isEnter = event.Key == Tornik::Keys::Enter || event.Key == Tornik::Keys::KeypadEnter;
        // Enter without the class does nothing here and is left to FocusNavigator, which taps the
        // key under the ring. The arrows are tested as a range, so their codes have to lie
        // together from Right to Up.
        if (Ui::CommandOf(event) == 'v')
            Paste(Device::Clipboard());
        else if (event.Key == Tornik::Keys::Backspace)
            _keyboard.Backspace();
        else if (isEnter && HasClass(Writing))
            _keyboard.Done();
        else if (event.Key >= Tornik::Keys::Right && event.Key <= Tornik::Keys::Up)
            RemoveClass(Writing);
    }

    // A code may come in a whole message, a name comes as it is.
    void Paste(const std::string& text)
    {
        if (_keyboard._isForCodes)
            _keyboard.Pasted(text);
        else
            Write(text, true);
    }

    // From the first letter until an arrow leads to a key, Enter means the name and not the key.
    static constexpr std::string_view Writing = "focus-writing";
    const GameKeyboard& _keyboard;
};

// The Writer and the keys keep references to this object, so it must stay at its address as long
// as they can run.
GameKeyboard::GameKeyboard(Ui::Element& in, Layout layout)
    : _root(*in.Add<Writer>(*this)), _isEnglish(L::English()), _isForCodes(layout == Layout::Code)
{
    if (_isForCodes)
        BuildCodes();
    else
        BuildNames();
    _root.On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { Resize(); });
}

void GameKeyboard::BuildNames()
{
    const auto& rows = _isEnglish ? Keys::EnglishNameRows : Keys::NameRows;
    AddLetters(*AddRow(), rows[0]);
    // SetDigits takes the first `_firstRow` letters for the top row, so that row has to be added
    // before the others.
    _firstRow = _letters.size();
    _units = static_cast<float>(_firstRow);
    AddLetters(*AddRow(), rows[1]);
    Ui::Element& third = *AddRow();
    _shift = AddFunction(third, "↑", Keys::FnUnits, Shift);
    AddLetters(third, rows[2]);
    AddBackspace(third, Keys::FnUnits);
    Ui::Element& last = *AddRow();
    _digits = AddFunction(last, "123", Keys::DigitsUnits, Digits);
    // Takes what the other two leave, so the row is as wide as the first.
    AddFunction(last, L::T("BOŞLUK"), _units - Keys::DigitsUnits - Keys::DoneUnits, Space);
    _done = AddFunction(last, L::T("TAMAM"), Keys::DoneUnits, Done);
    _done->AddClass("kb__key--done");
    SetCase(true);
}

void GameKeyboard::BuildCodes()
{
    _units = Keys::CodeUnits;
    Ui::Element* row = nullptr;
    for (const auto letters : Keys::CodeRows)
        AddLetters(*(row = AddRow()), letters);
    AddBackspace(*row, Keys::CodeBackUnits);
}

Ui::Element* GameKeyboard::AddRow()
{
    return Kit::Box(_root, "kb__row");
}

Ui::Button* GameKeyboard::AddKey(Ui::Element& row, std::string_view text, float units, std::function<void()> press)
{
    auto* const key = Kit::Button(row, text, KitColor::Yellow, "kb__key btn--cream", std::move(press));
    _widths.emplace_back(key, units);
    return key;
}

void GameKeyboard::AddLetters(Ui::Element& row, std::string_view letters)
{
    for (const char32_t c : Text::CodePoints(letters))
    {
        // The index is caught rather than an address, as `_letters` may move while it grows. The
        // text is read at the press, so case and digits count.
        const auto type = [this, place = _letters.size()]
        { Key(Text::CodePoints(_letters[place].Button->Text()).front()); };
        _letters.push_back({AddKey(row, TextOf(c), 1, type), c, c});
    }
}

Ui::Button* GameKeyboard::AddFunction(Ui::Element& row, std::string_view text, float units, const Event<>& event)
{
    auto* const key = AddKey(row, text, units, [&event] { event(); });
    key->AddClass("kb__key--fn");
    return key;
}

void GameKeyboard::AddBackspace(Ui::Element& row, float units)
{
    Kit::Box(*AddFunction(row, "", units, Backspace), "kb__icon kb__icon--back");
}

void GameKeyboard::Resize()
{
    // A width of 960 and 12 units give 80: a letter is then 68 wide, a key of 2 units 148.
    const float unit = _root.ContentRect().Width / _units;
    // Written this way round, the test stops NaN as well as zero.
    if (!(unit > 0))
        return;
    for (const auto& [key, units] : _widths)
        key->Set(&Ui::Style::Width, unit * units - 2 * Gap);
}

void GameKeyboard::ShowLetter(const Letter& letter) const
{
    const std::string capital = TextOf(letter.Current);
    letter.Button->SetText(_isUpper     ? capital
                           : _isEnglish ? Text::ToLowerInvariant(capital)
                                        : Text::ToLowerTurkish(capital));
}

void GameKeyboard::SetCase(bool upper)
{
    _isUpper = upper;
    for (const Letter& letter : _letters)
        ShowLetter(letter);
    if (_shift)
        _shift->SetClass("kb__key--on", upper);
}

void GameKeyboard::SetDigits(bool on)
{
    const std::u32string digits = Text::CodePoints(Keys::DigitRow);
    // With 12 letters and 10 digits the first ten change and the last two are hidden. For codes
    // `_firstRow` is 0, so no key changes.
    for (std::size_t i = 0; i < _firstRow; ++i)
    {
        Letter& letter = _letters[i];
        letter.Current = on && i < digits.size() ? digits[i] : letter.Base;
        letter.Button->SetClass("hidden", on && i >= digits.size());
        ShowLetter(letter);
    }
    if (_digits)
        _digits->SetText(on ? L::T("ABC") : "123");
}

void GameKeyboard::SetDoneReady(bool ready)
{
    if (_done)
        _done->SetClass("kb__key--ready", ready);
}
}
