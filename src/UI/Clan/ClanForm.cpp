#include "UI/Clan/ClanForm.h"

#include <algorithm>

#include "Base/Text.h"
#include "Core/Clan/ClanNames.h"
#include "Core/Net/Rating.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ClanText.h"
#include "Kit/Texts/LeagueText.h"
#include "Services/Backend/IWalletService.h"
#include "Services/L.h"
#include "Services/LiveConfigService.h"
#include "Services/ServiceLocator.h"
#include "UI/Clan/ClanFlagSheet.h"
#include "UI/Clan/ClanParts.h"
#include "UI/Clan/ClanSheet.h"

namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
constexpr std::int32_t Entries = 3;

std::string Language()
{
    return L::English() ? "en" : "tr";
}

char32_t Capital(char32_t letter)
{
    std::string text;
    Text::AppendCodePoint(text, letter);
    return Text::CodePoints(L::Upper(text)).front();
}
}

ClanForm::ClanForm(ClanSheet& sheet, Ui::Element& root)
    : _sheet(sheet), _root(*root.Find("cl-form")), _flagView(_root.Find("cl-form-flag")->Add<ClanFlagView>(true)),
      _name(ClanNames::NameMax), _tag(ClanNames::TagMax)
{
    _flagView->AddClass("cl__form-flagview");
    Kit::OnClick(*_root.Find("cl-form-paint"), [this] { PickFlag(); });
    Kit::OnClick(*_root.Find("cl-submit"), [this] { Submit(); });
    ClanParts::Press(*_root.Find("cl-field-name"), [this] { Turn(Field::Name); });
    ClanParts::Press(*_root.Find("cl-field-tag"), [this] { Turn(Field::Tag); });
    BindStepper("cl-entry-less", "cl-entry-more",
                [this](std::int32_t step)
                { _entry = static_cast<ClanEntry>((static_cast<std::int32_t>(_entry) + step + Entries) % Entries); });
    BindStepper("cl-league-less", "cl-league-more",
                [this](std::int32_t step)
                { _league = std::clamp(_league + step, -1, Core::Net::Rating::LeagueCount - 1); });
}

void ClanForm::BindStepper(std::string_view less, std::string_view more, std::function<void(std::int32_t)> step)
{
    for (const auto& [name, by] : {std::pair(less, -1), {more, 1}})
        Kit::OnClick(*_root.Find(name),
                     [this, step, by]
                     {
                         step(by);
                         Show();
                     });
}

void ClanForm::MakeKeyboard()
{
    if (_keyboard)
        return;
    _keyboard = std::make_unique<GameKeyboard>(*_root.Find("cl-keys"), GameKeyboard::Layout::Name);
    const auto bind = [this](Event<>& event, std::function<void()> act)
    {
        event
            .Subscribe(
                [this, act = std::move(act)]
                {
                    act();
                    Show();
                })
            .Keep();
    };
    _keyboard->Key.Subscribe([this](char32_t c) { Type(c, false); }).Keep();
    _keyboard->Written.Subscribe([this](char32_t c) { Type(c, true); }).Keep();
    _keyboard->Done.Subscribe([this] { Done(); }).Keep();
    bind(_keyboard->Space,
         [this]
         {
             if (_field == Field::Name)
                 (void)_name.Space();
         });
    bind(_keyboard->Backspace, [this] { (void)(_field == Field::Name ? _name : _tag).Backspace(); });
    bind(_keyboard->Shift, [this] { _name.ToggleShift(); });
    bind(_keyboard->Digits, [this] { _name.ToggleDigits(); });
}

void ClanForm::Open(bool isEdit)
{
    const ClanCard* const clan = isEdit ? _sheet.Own() : nullptr;
    _isEdit = clan != nullptr;
    _isSending = _isUnsure = false;
    ++_visit;
    _name.Restore(clan ? clan->Name : std::string());
    _tag.Restore(clan ? clan->Tag : std::string());
    _flag = clan ? clan->Flag : std::string();
    _entry = clan ? clan->Entry : ClanEntry::Open;
    _league = clan ? clan->League : -1;
    MakeKeyboard();
    Kit::SetText(_root, "cl-form-title", L::T(_isEdit ? "KLANI DÜZENLE" : "KLAN KUR"));
    Kit::SetHidden(_root, "cl-form-paint", _isEdit);
    Kit::SetHidden(_root, "cl-submit-coin", _isEdit);
    Kit::SetText(_root, "cl-submit-text",
                 _isEdit ? L::T("KAYDET") : L::F("KUR · {0}", Services::LiveConfigService::Config().ClanCreateCoins));
    Turn(Field::Name);
    if (!_isEdit && _flag.empty())
        PickFlag();
}

void ClanForm::PickFlag()
{
    if (auto* const flags = _sheet.Menu().Nav.Get<ClanFlagSheet>())
        flags->OpenCreate(
            [this](const std::string& code)
            {
                _flag = code;
                Show();
            });
}

// ---- Typing

void ClanForm::Type(char32_t c, bool isWritten)
{
    if (_field == Field::Name)
        (void)(isWritten ? _name.Write(c) : _name.Type(c));
    else
        (void)_tag.Write(Capital(c));
    Show();
}

void ClanForm::Done()
{
    if (_field == Field::Name)
        Turn(Field::Tag);
    else
        Submit();
}

void ClanForm::Turn(Field field)
{
    _field = field;
    Show();
}

std::string ClanForm::Name() const
{
    return Text::Trim(_name.Text());
}

bool ClanForm::IsIncomplete() const
{
    return Text::Length16(Name()) < ClanNames::NameMin || Text::Length16(_tag.Text()) < ClanNames::TagMin;
}

std::string ClanForm::Fault() const
{
    const std::string name = Name();
    if (Text::Length16(name) >= ClanNames::NameMin && ClanNames::JudgeName(name) != ClanNameVerdict::Ok)
        return L::T("Bu ad uygun değil.");
    if (Text::Length16(_tag.Text()) >= ClanNames::TagMin && ClanNames::JudgeTag(_tag.Text()) != ClanNameVerdict::Ok)
        return L::T("Bu etiket uygun değil.");
    return {};
}

bool ClanForm::IsReady() const
{
    return !IsIncomplete() && Fault().empty() && (_isEdit || !_flag.empty());
}

void ClanForm::Show()
{
    const bool isName = _field == Field::Name;
    Kit::SetText(_root, "cl-form-name", _name.Text());
    Kit::SetText(_root, "cl-form-tag", _tag.Text());
    _root.Find("cl-field-name")->SetClass("cl__field--on", isName);
    _root.Find("cl-field-tag")->SetClass("cl__field--on", !isName);
    Kit::SetText(_root, "cl-entry", ClanText::Entry(_entry));
    Kit::SetText(_root, "cl-min-league", _league < 0 ? L::T("Yok") : LeagueText::Name(_league));
    _flagView->SetCode(_flag);
    ClanParts::SetOff(_root.Find("cl-submit"), !IsReady() || _isSending);

    const std::string fault = Fault();
    Tell(!fault.empty()
             ? fault
             : L::T(isName ? "Ad 3–16 harf; klanın her yerde bu adla görünür." : "Etiket 3–4 harf ya da rakam."),
         !fault.empty());
    if (!_keyboard)
        return;
    _keyboard->SetCase(!isName || _name.Upper());
    _keyboard->SetDigits(_name.Digits());
    _keyboard->SetDoneReady(isName ? ClanNames::JudgeName(Name()) == ClanNameVerdict::Ok : IsReady());
}

void ClanForm::Tell(std::string_view text, bool isWarning) const
{
    auto* const note = _root.Find<Ui::Label>("cl-form-note");
    note->SetText(text);
    note->SetClass("cl__note--warn", isWarning);
}

// ---- Sending

std::function<void(ClanReply)> ClanForm::ForAnswer()
{
    return _sheet.WhileOpen<ClanReply>([this, visit = _visit](const ClanReply& reply) { Answered(visit, reply); });
}

void ClanForm::Submit()
{
    auto* const clans = _sheet.Clans();
    if (_isSending)
        return;
    if (!IsReady())
        return AskForMore();
    if (!clans)
        return _sheet.Menu().Toast(ClanText::Why("network"));
    _isSending = true;
    _isUnsure = false;
    Show();
    if (_isEdit)
        return Change();
    clans->Create(Name(), _tag.Text(), _flag, _entry, _league, Language(),
                  [done = ForAnswer()](ClanReply reply)
                  {
                      auto* const wallet = Services::ServiceLocator::TryGet<Services::Backend::IWalletService>();
                      if (wallet && (reply.Ok || reply.Why == "network"))
                          wallet->Sync(); // whoever looks on: it has cost coins
                      done(std::move(reply));
                  });
}

void ClanForm::AskForMore()
{
    if (Fault().empty() && !IsIncomplete())
        return PickFlag();
    Turn(Text::Length16(Name()) < ClanNames::NameMin || ClanNames::JudgeName(Name()) != ClanNameVerdict::Ok
             ? Field::Name
             : Field::Tag);
    Tell(_root.Find<Ui::Label>("cl-form-note")->Text(), true);
}

// Only what has changed, the name first: without it the rest waits.
void ClanForm::Change()
{
    const ClanCard* const clan = _sheet.Own();
    if (!clan)
        return Answered(_visit, ClanReply::Failed("gone"));
    const std::string name = Name() == clan->Name ? std::string() : Name();
    const std::string tag = _tag.Text() == clan->Tag ? std::string() : _tag.Text();
    if (name.empty() && tag.empty())
        return ChangeSettings(_entry, _league, ForAnswer());
    _sheet.Clans()->Rename(name, tag,
                           _sheet.WhileOpen<ClanReply>(
                               [this, entry = _entry, league = _league, done = ForAnswer()](const ClanReply& reply)
                               {
                                   if (reply.Ok)
                                       ChangeSettings(entry, league, done);
                                   else
                                       done(reply);
                               }));
}

void ClanForm::ChangeSettings(ClanEntry entry, std::int32_t league, std::function<void(ClanReply)> done)
{
    const ClanCard* const clan = _sheet.Own();
    if (clan && (clan->Entry != entry || clan->League != league))
        return _sheet.Clans()->Settings(entry, league, Language(), std::move(done));
    ClanReply nothing;
    nothing.Ok = true;
    done(std::move(nothing));
}

void ClanForm::Answered(std::int32_t visit, const ClanReply& reply)
{
    const bool isSeen = visit == _visit && !_root.HasClass("hidden");
    if (visit == _visit)
        _isSending = false;
    if (reply.Ok)
    {
        if (!_sheet.Own())
            _sheet.Reload(); // it is founded, but nobody has told what it looks like
        else if (isSeen)
            _sheet.TurnTo(ClanSheet::Tab::Mine);
        return;
    }
    if (isSeen)
    {
        _isUnsure = reply.Why == "network";
        Show();
        Tell(ClanText::FormWhy(&reply), true);
    }
    else
        _sheet.Menu().Toast(ClanText::FormWhy(&reply));
    _sheet.CatchUp(); // only the answer to this or an earlier try may have been lost
}

bool ClanForm::IsSaved() const
{
    const ClanCard* const clan = _sheet.Own();
    return clan && Name() == clan->Name && _tag.Text() == clan->Tag && _entry == clan->Entry && _league == clan->League;
}

void ClanForm::Update()
{
    if (_isUnsure && _isEdit && IsSaved())
        _sheet.TurnTo(ClanSheet::Tab::Mine);
}
}
