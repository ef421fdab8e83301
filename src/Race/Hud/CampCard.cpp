#include "Race/Hud/CampCard.h"

#include <algorithm>
#include <utility>

#include "Base/Format.h"
#include "Base/Text.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Ui/Panel.h"
#include "Kit/Kit.h"
#include "Race/Modes/CampLesson.h"
#include "Runner/RunnerView.h"
#include "Services/L.h"
#include "Services/Moments.h"
#include "Services/PlayerSettings.h"

namespace Tornik::Race
{
using Core::Lessons::CampDirector;
using Core::Meta::CampStep;
using Services::PlayerProfile::HasNick;
using Services::PlayerProfile::Nick;
using UI::KitColor;
using UI::Kit::Box;
using UI::Kit::Button;
using UI::Kit::Text;
namespace Camp = Core::Meta::Camp;

CampCard::CampCard(RaceController& race, Ui::Element& root)
    : _race(race), _layer(race.Camp() ? root.Find("camp") : nullptr), _tap(root.Find("camp-tap")),
      _feedback(root.Find("feedback"))
{
    if (!_layer)
        return;
    root.Find("root")->AddClass("hud--camp");
    _layer->RemoveClass("hidden");
    Build();
    BuildOffer();
    if (race.Camp()->Alone())
        BuildResult();
    if (Camp::ShowsPressLine(race.Camp()->Lesson()))
        _pressLine = Box(*root.Find("race-tags"), "hud-camp__press hidden");
    if (_tap)
        _tap->On(Ui::EventKind::PointerDown, [this](Ui::UiEvent&) { _race.Camp()->SkipDemo(); });
    const CampStep step = race.Camp()->Lesson();
    Services::Moments::Tell(_layer, 900, "camp-{0}-{1}", static_cast<std::int32_t>(step),
                            ::Tornik::Text::ToLowerTurkish(Core::Lessons::CampStrip::Title(step)));
}

void CampCard::TellMoment(std::int64_t ms, std::string_view what) const
{
    Services::Moments::Tell(_layer, ms, "camp-{0}-{1}", static_cast<std::int32_t>(_race.Camp()->Lesson()), what);
}

std::string CampCard::Kicker(const CampLesson& lesson)
{
    const CampStep step = lesson.Lesson();
    if (lesson.Warmup())
        return L::T("ISINMA");
    if (lesson.Watched())
        return L::T("İZLE · KOÇ OYNUYOR");
    if (step == CampStep::Intro)
        return L::T("ANTRENMAN");
    return L::T("ANTRENMAN") + " · " +
           (Camp::IsCore(step) ? L::F("ADIM {0}/{1}", static_cast<std::int32_t>(step), Camp::Steps) : L::T("EK DERS"));
}

void CampCard::Build()
{
    const CampLesson& lesson = *_race.Camp();
    const CampDirector& director = lesson.Director();
    const bool isIntro = lesson.Lesson() == CampStep::Intro;
    Ui::Element* const card = Box(*_layer, "hud-camp__card");
    _kicker = Text(*card, {}, "hud-camp__kicker", true);
    Text(*card, L::T(Core::Lessons::CampStrip::Title(lesson.Lesson())), "hud-camp__title", true);
    _pips = Box(*card, "hud-camp__pips");
    for (std::int32_t i = 0; director.Strip().Gated() && i < director.PlateNeed(); ++i)
        Box(*_pips, "hud-camp__pip");
    _count = Text(*card, {}, "hud-camp__count", true);
    _skip = Text(*_layer, L::T("Geçmek için dokun"), "hud-camp__skip hidden", true);

    _noteCard = Box(*_layer, "hud-camp__note hidden");
    Text(*_noteCard, L::T("KOÇ"), "hud-camp__tag", true);
    _note = Text(*_noteCard, {}, "hud-camp__words");
    _line = Text(*_layer, {}, "hud-camp__line hidden", true);
    _flash = Box(*_layer, "hud-camp__flash hidden");
    _passed = Box(*_layer, "hud-camp__passed hidden");
    if (!isIntro)
        return;
    constexpr std::int64_t GreetingMs = 5200;
    const std::string text =
        HasNick() ? L::F("Hadi, {0}!\nÖnce ısın, sonra yarış.", Nick()) : L::T("Önce ısın, sonra yarış.");
    _greeting = Text(*_layer, text, "hud-camp__greeting", true);
    _greeting->After(GreetingMs, [greeting = _greeting] { greeting->AddClass("hud-camp__greeting--gone"); });
}

void CampCard::BuildOffer()
{
    _offer = Box(*_layer, "hud-camp__choice hidden");
    Text(*_offer, L::T("Bir tur daha?"), "hud-camp__headline", true);
    Ui::Element* const row = Box(*_offer, "hud-camp__row");
    Button(*row, L::T("BİR TUR DAHA"), KitColor::Sky, {}, [this] { _race.Camp()->LapAgain(); });
    Button(*row, L::T(_race.Camp()->Alone() ? "BİTİR" : "YARIŞA"), KitColor::Yellow, "focus-default",
           [this] { _race.Camp()->LapSkip(); });
}

void CampCard::BuildResult()
{
    _result = Box(*_layer, "hud-camp__choice hidden");
    Text(*_result, {}, "hud-camp__headline", true);
    Box(*_result, "hud-camp__chips");
    Ui::Element* const row = Box(*_result, "hud-camp__row");
    const auto again = [this] { _race.Camp()->LessonAgain(); };
    const auto back = [this] { _race.Camp()->ToGuide(); };
    if (_race.Camp()->Watched())
    {
        Button(*row, L::T("REHBERE DÖN"), KitColor::Paper, {}, back)->SetName("camp-to-guide");
        Button(*row, L::T("KENDİN DENE"), KitColor::Yellow, "focus-default", again);
        return;
    }
    Button(*row, L::T("TEKRAR"), KitColor::Paper, {}, again);
    Button(*row, L::T("REHBERE DÖN"), KitColor::Yellow, "focus-default", back)->SetName("camp-to-guide");
}

Ui::Element* CampCard::Choice() const
{
    for (Ui::Element* const choice : {_offer, _result})
        if (choice && !choice->HasClass("hidden"))
            return choice;
    return nullptr;
}

float CampCard::NoteBottom() const
{
    return _noteCard && _noteCard->IsShown() ? _noteCard->WorldRect().Bottom() : 0;
}

void CampCard::Update(bool isShouting)
{
    if (!_layer)
        return;
    const CampLesson& lesson = *_race.Camp();
    UpdateProgress();
    UpdateWords(isShouting);
    UpdatePressLine();
    UpdateRewind();
    _offer->SetClass("hidden", !lesson.OffersLap());
    constexpr double ResultDelay = 1; // seconds
    const bool isDue = lesson.Passed() && (!_result || _race.LessonTime() >= lesson.PassedAt() + ResultDelay);
    if (!isDue || std::exchange(_hasPassed, true))
        return;
    _result ? ShowResult() : ShowPassed();
}

void CampCard::UpdateProgress()
{
    const CampLesson& lesson = *_race.Camp();
    const CampDirector& director = lesson.Director();
    const bool isDemo = lesson.Session().DemoActive();
    const bool isIntro = lesson.Lesson() == CampStep::Intro;
    const bool isGated = director.Strip().Gated();
    _kicker->SetText(isDemo ? L::T("KOÇ GÖSTERİYOR") : Kicker(lesson));
    _kicker->SetClass("hidden", isIntro && !isDemo);
    _pips->SetClass("hidden", isDemo || !isGated);
    _count->SetClass("hidden", isDemo || isGated || isIntro);
    const bool isSkippable = isDemo && lesson.Session().DemoSkippable();
    _skip->SetClass("hidden", !isSkippable);
    if (std::exchange(_wasDemo, isDemo) != isDemo)
        TellMoment(isDemo ? 1200 : 0, isDemo ? "gosteri" : "refleks");
    if (_tap)
        _tap->SetClass("hidden", !isSkippable);
    if (isDemo || std::exchange(_shownDone, director.PlateDone()) == director.PlateDone())
        return;
    for (int i = 0; i < _pips->Count(); ++i)
        _pips->Child(i)->SetClass("hud-camp__pip--ok", i < director.PlateDone());
    _count->SetText(L::F("{0} engel", Format("{0}/{1}", director.PlateDone(), director.PlateNeed())));
}

void CampCard::UpdateWords(bool isShouting)
{
    const CampLesson& lesson = *_race.Camp();
    const CampDirector& director = lesson.Director();
    const double now = _race.LessonTime();
    const auto show = [](Ui::Element& place, Ui::Label& label, bool isShown, std::string_view text)
    {
        place.SetClass("hidden", !isShown);
        const std::string words = isShown ? L::T(text) : label.Text();
        const bool isNew = label.Text() != words;
        if (isNew)
            label.SetText(words);
        return isNew;
    };
    if (show(*_noteCard, *_note, director.NoteShown(now) && !lesson.Passed() && !lesson.OffersLap(), director.Note()))
        TellMoment(500, "not");
    const bool isPraise = director.LinePraise();
    const bool isSaid = director.LineShown(now) && !lesson.Passed() && !(isPraise && isShouting);
    if (show(*_line, *_line, isSaid, director.Line()) && !isPraise)
        TellMoment(250, "hata");
    _line->SetClass("hud-camp__line--praise", isPraise);
    // What went wrong takes a whole sentence.
    _line->SetClass("teach", isPraise);
    if (_feedback) // what went wrong matters more than how it looked
        _feedback->SetClass("hud-feedback--muted", (isSaid && !isPraise) || _hasPassed);
}

void CampCard::UpdatePressLine()
{
    constexpr float Metres = 1.7f;
    constexpr Vec2 Size = {16, 170}; // panel units, as in the style sheet
    if (!_pressLine)
        return;
    const CampDirector& director = _race.Camp()->Director();
    const float x = director.PressLineX();
    const Camera* const camera = Camera::Main();
    const Ui::Panel& panel = Ui::Panel::Current();
    std::optional<Vec2> foot;
    std::optional<Vec2> top;
    if (x >= 0 && camera && !_race.Camp()->Passed())
    {
        const Vec3 ground = {x, director.Strip().Track->HeightAt(x), _race.Stage().PlayerView()->Owner().Position().Z};
        foot = panel.FromWorld(*camera, ground);
        top = panel.FromWorld(*camera, ground + Vec3{0, Metres, 0});
    }
    if (foot && top && _pressLine->HasClass("hidden"))
        TellMoment(250, "cizgi");
    _pressLine->SetClass("hidden", !foot || !top);
    if (!foot || !top)
        return;
    _pressLine->Set(&Ui::Style::Translate, {foot->X - Size.X / 2, foot->Y - Size.Y});
    _pressLine->Set(&Ui::Style::Scale, {1, (foot->Y - top->Y) / Size.Y});
}

void CampCard::UpdateRewind()
{
    constexpr double Seconds = 0.35;
    const std::int32_t rewinds = _race.Camp()->Session().Rewinds();
    if (std::exchange(_rewinds, rewinds) != rewinds)
        _flashUntil = Clock::Frame().Real + Seconds;
    _flash->SetClass("hidden", Clock::Frame().Real >= _flashUntil);
}

// ---- The end

void CampCard::ShowPassed()
{
    const CampLesson& lesson = *_race.Camp();
    const bool isAll = lesson.ShowsFinishCard();
    if (lesson.Lesson() == CampStep::Intro && !isAll)
        return; // it only greets, so there is nothing to have passed
    std::string more;
    if (isAll && HasNick())
        more = L::F(lesson.OpensRace()  ? "Isındın, {0}. Sıra yarışta!"
                    : lesson.GoesHome() ? "Isındın, {0}. Ana ekrana dönüyoruz."
                                        : "Isındın, {0}. Rehber'e dönüyoruz.",
                    Nick());
    if (lesson.Coins() > 0)
        more += (more.empty() ? "" : " · ") + L::F("+{0} coin", lesson.Coins());
    Text(*_passed, L::T(isAll ? "ANTRENMAN TAMAM!" : "GEÇTİN!"), "hud-camp__big", true);
    if (!more.empty())
        Text(*_passed, more, "hud-camp__more", true);
    _passed->RemoveClass("hidden");
    TellMoment(350, "pass");
    if (isAll && !lesson.GoesHome())
        Services::Moments::End(_layer, 1200);
    if (_greeting)
        _greeting->AddClass("hidden");
}

void CampCard::ShowResult()
{
    const CampLesson& lesson = *_race.Camp();
    const CampDirector& director = lesson.Director();
    const auto headline = lesson.HasFinishedCamp() ? "ANTRENMAN TAMAM!"
                          : lesson.Watched()       ? "İşte böyle!"
                                                   : "Ders tamam!";
    static_cast<Ui::Label*>(_result->Child(0))->SetText(L::T(headline));
    Ui::Element& chips = *_result->Child(1);
    if (director.Strip().Gated())
        Text(chips, L::F("{0}/{1} geçtin", director.Successes(), director.Strip().Needed), "hud-camp__chip", true);
    if (!lesson.Watched())
        Text(chips, director.Errors() > 0 ? L::F("{0} tekrar", director.Errors()) : L::T("Hatasız!"), "hud-camp__chip",
             true);
    if (const std::string reward = Reward(); !reward.empty())
        Text(chips, reward,
             lesson.Coins() > 0 || lesson.Watched() ? "hud-camp__chip hud-camp__chip--coin" : "hud-camp__chip", true);
    _result->RemoveClass("hidden");
    TellMoment(350, "sonuc");
}

std::string CampCard::Reward() const
{
    const CampLesson& lesson = *_race.Camp();
    if (!Camp::Pays(lesson.Lesson()))
        return {};
    if (lesson.Coins() > 0)
        return L::F("+{0} coin · ilk kez", lesson.Coins());
    if (!lesson.Watched())
        return L::T("Tekrar: ödül yok");
    return Camp::LessonDone(Services::PlayerProgress::S(), lesson.Lesson())
               ? std::string()
               : L::F("Kendin geçince +{0} coin", Camp::CoinsPerStep);
}
}
