#pragma once

#include <functional>
#include <memory>
#include <string>

#include "Base/Task.h"
#include "Core/Social/NickEntry.h"
#include "Kit/GameKeyboard.h"
#include "Services/Backend/INickRegistry.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// Where the player types the name that all others see. While they type it asks whether the name is free; without an
// answer the name counts and is reserved later.
class NickSheet final : public MenuSheet
{
public:
    explicit NickSheet(MenuContext& context);

    // `then` runs after a name was stored, `cancel` when the player turns back.
    void Open(std::function<void()> then, std::function<void()> cancel = {});
    void OpenFirstRun(); // without a name there is no way on
    void OpenTaken();    // the name turned out to be somebody else's
    void Back() override;
    void Hide() override;
    [[nodiscard]] bool Blocking() const override { return _mode != Mode::Rename; }

private:
    enum class Mode : std::uint8_t
    {
        Rename,
        First,
        Taken
    };
    using NickCheck = Services::Backend::NickCheck;

    void BindKeys();
    void Present(Mode mode, std::function<void()> then = {}, std::function<void()> cancel = {});
    void NoticeKey();          // the first one of a showing is news
    void Press(bool wasTaken); // by the entry
    void Changed();
    [[nodiscard]] static Task<NickCheck> AnswerTo(Task<NickCheck> question);
    Task<> Check(std::string nick, std::string key);
    void Confirm();
    Task<> Store(std::string nick);
    void Answered(const std::string& nick, NickCheck answer);
    void Stored(const std::string& nick, bool isSure);
    void AfterFirstName();
    void Nudge() const;
    void ShowState() const;
    [[nodiscard]] bool CanAsk() const;
    [[nodiscard]] bool IsReady() const;
    [[nodiscard]] std::string_view Why() const { return _mode == Mode::First ? "first" : "taken"; }
    [[nodiscard]] std::int32_t Seconds() const; // since it opened

    std::shared_ptr<Services::Backend::INickRegistry> _registry; // none without a backend
    std::unique_ptr<GameKeyboard> _keyboard;
    Core::Social::NickEntry _entry;
    Mode _mode = Mode::Rename;
    std::function<void()> _then;
    std::function<void()> _cancel;
    std::string _checkedKey; // of the name whose answer is known
    NickCheck _checked = NickCheck::Unknown;
    std::int32_t _asked = 0;   // checks so far: only the newest one's answer counts
    std::int32_t _showing = 0; // a reservation belongs to the one that asked
    bool _isChecking = false;
    bool _isSaving = false;
    bool _hasTyped = false;
    double _openedAt = 0; // real time
    Ui::Job _check;
    Ui::Job _patience;
    Ui::Job _caret;
};
}
