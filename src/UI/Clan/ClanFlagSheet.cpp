#include "UI/Clan/ClanFlagSheet.h"

#include <algorithm>
#include <array>

#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ClanText.h"
#include "Kit/UiSound.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"
#include "UI/Clan/ClanParts.h"

namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
constexpr std::size_t MostIdeas = 3;
constexpr std::array<std::string_view, 5> Tabs = {"ŞEKİL", "DESEN", "RENK", "AMBLEM", "SÜS"};
constexpr std::array<std::string_view, 3> Slots = {"ZEMİN", "DESEN", "AMBLEM"};

// By the backend's names.
constexpr std::array<std::pair<std::string_view, std::string_view>, 6> PartNames = {{{"shape", "şekil"},
                                                                                     {"pattern", "desen"},
                                                                                     {"emblem", "amblem"},
                                                                                     {"ground", "zemin rengi"},
                                                                                     {"patternColor", "desen rengi"},
                                                                                     {"emblemColor", "amblem rengi"}}};
std::string PartName(std::string_view name)
{
    const auto found = std::ranges::find(PartNames, name, [](const auto& part) { return part.first; });
    return L::T(found == PartNames.end() ? "bir parça" : found->second);
}
}

ClanFlagSheet::ClanFlagSheet(MenuContext& context) : MenuSheet(context, "clan-flag-sheet")
{
    if (!SheetElement())
        return;
    BindBack("cf-close");
    SheetElement()->On(Ui::EventKind::GeometryChanged,
                       [this](Ui::UiEvent&) {
                           KeepClear({{"cf-panel", 60, 60, 32, 96}});
                       });
    OnClick("cf-roll", [this] { Roll(); });
    OnClick("cf-save", [this] { Save(); });
    _preview = Find("cf-preview")->Add<ClanFlagView>(true);
    _preview->SetName("cf-flag");
    _preview->Set(&Ui::Style::FlexGrow, 1);
    _tabs = std::make_unique<SettingsSegments>(Find("cf-tabs"), Tabs, [this](std::int32_t tab) { PickTab(tab); });
    _slots = std::make_unique<SettingsSegments>(Find("cf-slots"), Slots,
                                                [this](std::int32_t slot)
                                                {
                                                    _slot = slot;
                                                    _slots->Select(slot);
                                                    Refresh();
                                                });
}

ClanFlagSheet::~ClanFlagSheet() = default;

void ClanFlagSheet::OpenCreate(std::function<void(const std::string& code)> chosen)
{
    if (!SheetElement())
        return;
    Begin({}, nullptr);
    _chosen = std::move(chosen);
    Roll();
}

void ClanFlagSheet::OpenEdit(const ClanCard& clan)
{
    if (!SheetElement())
        return;
    Begin(ClanFlag::DecodeStart(clan.Flag), &clan);
    Refresh();
}

void ClanFlagSheet::Begin(const ClanFlag& flag, const ClanCard* clan)
{
    _clans = Services::ServiceLocator::TryGet<IClanService>();
    _chosen = {};
    _flag = flag;
    _saved = clan ? clan->Flag : std::string();
    _emblems = clan ? clan->Emblems : 0;
    _decor = clan ? clan->Decor : 0;
    _ideas.clear();
    _note = Note::Hint;
    _waitDays = 0;
    _isBusy = false;
    _slot = 0;
    _slots->Select(0);
    SetText("cf-sub", L::T(clan ? "Lider bayrağı 7 günde bir değiştirir" : "Klanın her yerde bu bayrakla görünür"));
    ShowIdeas();
    PickTab(0);
    Show();
}

void ClanFlagSheet::Change(const ClanFlag& next)
{
    _flag = next;
    _note = _waitDays > 0 ? Note::Wait : Note::Hint; // no other flag makes it shorter
    Refresh();
}

// ---- Ideas

void ClanFlagSheet::Roll()
{
    if (_isBusy)
        return;
    if (!_clans)
        return Say(Note::Network);
    _isBusy = true;
    Say(Note::Busy);
    _clans->SuggestFlags(WhileOpen<std::optional<std::vector<std::string>>>(
        [this, before = _flag](const std::optional<std::vector<std::string>>& codes)
        {
            _isBusy = false;
            _ideas.clear();
            for (const std::string& code : codes.value_or(std::vector<std::string>()))
                if (const auto flag = ClanFlag::TryDecode(code); flag && IsOwned(*flag) && _ideas.size() < MostIdeas)
                    _ideas.push_back(code);
            ShowIdeas();
            if (_ideas.empty())
                Say(Note::Network);
            else
                Change(_flag == before ? *ClanFlag::TryDecode(_ideas.front()) : _flag); // what was put together stays
        }));
}

void ClanFlagSheet::ShowIdeas()
{
    auto* const row = Find("cf-ideas");
    row->Clear();
    for (const std::string& code : _ideas)
    {
        auto* const idea = row->Add<Ui::Button>("", "cf__idea");
        AddClanFlag(*idea, code, "cf__idea-flag", false);
        Kit::OnClick(*idea, [this, flag = *ClanFlag::TryDecode(code)] { Change(flag); });
    }
}

// ---- Saving

void ClanFlagSheet::Save()
{
    if (!_clans || Find("cf-save")->HasClass("btn--off")) // the note says why
        return;
    const std::string code = _flag.Encode();
    _isBusy = true;
    Say(Note::Busy);
    _clans->CheckFlag(code,
                      WhileOpen<ClanFlagCheck>([this, code](const ClanFlagCheck& check) { Checked(code, check); }));
}

void ClanFlagSheet::Checked(const std::string& code, const ClanFlagCheck& check)
{
    if (!check.Ok || _chosen)
        _isBusy = false;
    if (!check.Ok)
        return Refused(check.Why, &check, 0);
    if (_chosen)
    {
        const auto chosen = _chosen;
        Hide();
        return chosen(code);
    }
    _clans->SetFlag(code, WhileOpen<ClanReply>(
                              [this, code](const ClanReply& reply)
                              {
                                  if (reply.Why == "network")
                                      return LookUp(code);
                                  _isBusy = false;
                                  if (!reply.Ok)
                                      return Refused(reply.Why, nullptr, reply.LeftMs);
                                  Saved(code);
                              }));
}

void ClanFlagSheet::Saved(const std::string& code)
{
    _saved = code;
    Say(Note::Saved);
}

void ClanFlagSheet::LookUp(const std::string& code)
{
    _clans->Refresh(WhileOpen<std::optional<ClanView>>(
        [this, code](const std::optional<ClanView>& view)
        {
            _isBusy = false;
            if (view && view->Clan && view->Clan->Flag == code)
                Saved(code);
            else
                Refused("network", nullptr, 0);
        }));
}

void ClanFlagSheet::Refused(std::string_view why, const ClanFlagCheck* check, std::int64_t leftMs)
{
    constexpr std::array<std::pair<std::string_view, Note>, 7> Notes = {{{"role", Note::Role},
                                                                         {"not_member", Note::Role},
                                                                         {"similar", Note::Taken},
                                                                         {"flag_wait", Note::Wait},
                                                                         {"flag_locked", Note::Locked},
                                                                         {"flag_contrast", Note::Contrast},
                                                                         {"flag_blacklist", Note::Blacklist}}};
    const auto found = std::ranges::find(Notes, why, [](const auto& note) { return note.first; });
    Note note = found == Notes.end() ? Note::Network : found->second;
    if (note == Note::Taken && check && check->Similar)
    {
        note = Note::Similar;
        _similarName = check->Similar->Name;
        _similarPart = check->Diff.size() == 1 ? PartName(check->Diff.front()) : std::string();
    }
    if (note == Note::Wait)
        _waitDays = std::max<std::int64_t>(ClanText::WaitDays(leftMs), 1);
    if (note == Note::Role)
        _clans->Refresh({}); // and what leaders have goes from the clan's sheet
    Say(note);
}

// ---- What is said about it

ClanFlagSheet::Note ClanFlagSheet::Verdict() const
{
    switch (_flag.Judge())
    {
    case ClanFlagVerdict::Invalid:
        return Note::Network;
    case ClanFlagVerdict::LowContrast:
        return Note::Contrast;
    case ClanFlagVerdict::Blacklisted:
        return Note::Blacklist;
    case ClanFlagVerdict::Ok:
        break;
    }
    return _flag.Encode() == _saved ? Note::Same : Note::Hint;
}

void ClanFlagSheet::Say(Note note)
{
    _note = note;
    Refresh();
}

void ClanFlagSheet::Refresh()
{
    _preview->SetFlag(_flag);
    ShowTiles();
    const auto& ideas = Find("cf-ideas")->Children();
    for (std::size_t i = 0; i < ideas.size(); ++i)
        ideas[i]->SetClass("cf__idea--on", _ideas[i] == _flag.Encode());
    if (_note <= Note::Blacklist) // these follow the flag
        _note = Verdict();
    SetText("cf-note", Text(_note));
    auto* const note = Find("cf-note");
    note->SetClass("cf__note--warn", _note >= Note::Contrast && _note <= Note::Network);
    note->SetClass("cf__note--ok", _note == Note::Saved);
    const bool isRefused =
        _note == Note::Similar || _note == Note::Taken || _note == Note::Role || _note == Note::Locked;
    ClanParts::SetOff(Find("cf-save"), isRefused || _isBusy || _waitDays > 0 || Verdict() != Note::Hint);
    ClanParts::SetOff(Find("cf-roll"), _isBusy);
}

std::string ClanFlagSheet::Text(Note note) const
{
    switch (note)
    {
    case Note::Hint:
        return L::T(_chosen ? "Birini seç ya da parçalarını değiştir. Kaydederken benzerine bakarız."
                            : "Kaydederken başka bir klana benziyor mu bakarız.");
    case Note::Same:
        return L::T("Bu, klanının şu anki bayrağı. Bir parçasını değiştir.");
    case Note::Contrast:
        return L::T("Amblem zeminde kayboluyor. Amblemin ya da zeminin rengini değiştir.");
    case Note::Blacklist:
        return L::T("Bu birleşim gerçek bir bayrağa ya da logoya benziyor. Bir parçayı değiştir.");
    case Note::Similar:
        return _similarPart.empty()
                   ? L::F("\"{0}\" bayrağının aynısı. İki parçayı değiştir.", _similarName)
                   : L::F("\"{0}\" bayrağına çok benziyor: yalnız {1} farklı. Bir parça daha değiştir.", _similarName,
                          _similarPart);
    case Note::Taken:
        return L::T("Az önce çok benzer bir bayrak kaydedildi. Bir parçayı değiştir.");
    case Note::Wait:
        return L::F("Bayrağı {0} gün sonra yeniden değiştirebilirsin.", _waitDays);
    case Note::Role:
        return L::T("Bayrağı yalnız klan lideri değiştirir.");
    case Note::Locked:
        return L::T("Bu parça klanında henüz açılmadı.");
    case Note::EmblemLocked:
        return L::T("Kilitli: 4. seviye sandıktan açılır.");
    case Note::DecorLocked:
        return L::T("Kilitli: 5. seviye sandıktan açılır.");
    case Note::Network:
        return ClanText::Why("network");
    case Note::Saved:
        return L::T("Kaydedildi. Klanın artık bu bayrakla görünür.");
    case Note::Busy:
        return L::T("Bakıyoruz");
    }
    return {};
}
}
