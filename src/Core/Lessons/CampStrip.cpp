#include "Core/Lessons/CampStrip.h"

#include <algorithm>

namespace Tornik::Core::Lessons
{
namespace
{
using Segment = SegmentSpec;
using enum ItemKind;
constexpr float LowWall = 0.35f;
constexpr float HighWall = 1.35f;
constexpr float GapMeters = 8;
constexpr float DodgePassLead = 15;
constexpr float ExitPad = 4;

// Lays a course out piece by piece, some of them with a gate.
class Layout
{
public:
    explicit Layout(CampStrip& strip) : _strip(strip) {}

    Layout& Add(const Segment& segment)
    {
        _segments.push_back(segment);
        _length += segment.Length;
        return *this;
    }
    Layout& Flat(float meters) { return Add(Segment::Flat(meters)); }
    Layout& Gate(const Segment& segment, MoveKind move, float window = 0) // the segment's length without one
    {
        _strip.Gates.push_back(
            {.Start = _length, .End = _length + (window > 0 ? window : segment.Length), .Move = move});
        return Add(segment);
    }
    Layout& Wall(float height) { return Gate(Segment::Wall(16, height), MoveKind::Jump); }
    Layout& Bar(MoveKind move = MoveKind::Slide) { return Gate(Segment::LowObstacle(20, 1), move); }
    Layout& Hill() { return Gate(Segment::HillSmall(28, 4.5f), MoveKind::Slam); }
    Layout& Gap() { return Gate(Segment::Gap(GapMeters), MoveKind::DoubleJump); }
    Layout& Box(std::uint8_t tag) { return Add(Segment::ItemBox(8, 0, tag)); }
    Layout& Box(std::uint8_t tag, MoveKind move, float window)
    {
        return Gate(Segment::ItemBox(8, 0, tag), move, window);
    }
    CampGate& Last() { return _strip.Gates.back(); }
    void Build() { _strip.Track = std::make_shared<const TrackProfile>(TrackProfile::Build(_segments)); }

private:
    CampStrip& _strip;
    std::vector<Segment> _segments;
    float _length = 0;
};

void LayJump(Layout& lay, CampStrip& strip)
{
    lay.Flat(46).Wall(LowWall).Flat(30).Wall(LowWall).Flat(24).Wall(LowWall).Flat(36).Gap().Flat(34).Gap();
    lay.Flat(34).Wall(HighWall).Flat(44);
    strip.Needed = 6;
}

void LayDuck(Layout& lay, CampStrip& strip)
{
    lay.Flat(46).Bar().Flat(26).Bar().Flat(30).Bar().Flat(34).Bar().Flat(30).Wall(LowWall).Flat(24).Bar().Flat(40);
    strip.Needed = 5;
}

void LaySlam(Layout& lay, CampStrip& strip)
{
    lay.Flat(36).Hill().Flat(22).Hill().Flat(22).Hill().Flat(44);
    strip.Needed = 2;
    CampDummy& coach = strip.Dummies.emplace_back();
    coach.StartX = 14;
    coach.Ghost = true;
    coach.Input->JumpObstacles = true;
    coach.Input->SlamHills = true;
}

void LayBox(Layout& lay, CampStrip& strip)
{
    for (const float after : {42.0f, 42.0f, 56.0f})
    {
        if (strip.Gates.empty())
            lay.Flat(34);
        lay.Box(BoxTags::Defense, MoveKind::ItemUse, 44).Flat(after);
    }
    strip.BoxItems = {Boost, Spring, Shield};
    strip.Needed = 3;
}

// The missiles come from behind, each with less time to dodge it.
void LayDodge(Layout& lay, CampStrip& strip)
{
    lay.Flat(260);
    struct Shot
    {
        float StartX;
        float FireAtX;
        CampPace Pace;
    };
    for (const Shot& shot :
         {Shot{-14, 20, CampPace::Freeze}, Shot{-20, 90, CampPace::Slow}, Shot{-26, 160, CampPace::Normal}})
    {
        CampDummy& dummy = strip.Dummies.emplace_back();
        dummy.StartX = shot.StartX;
        dummy.Held = Missile;
        dummy.Input->UseItemAtX = shot.FireAtX;
        const float player = shot.FireAtX + CampStrip::PlayerStartX - shot.StartX;
        strip.Gates.push_back({.Start = player - 4, .End = player + 40, .Move = MoveKind::Dodge, .Pace = shot.Pace});
    }
    strip.Needed = 3;
}

void LaySkill(Layout& lay, CampStrip& strip)
{
    lay.Flat(34).Box(BoxTags::Attack, MoveKind::ItemUse, 44);
    lay.Last().RequireHit = true;
    lay.Flat(50).Box(BoxTags::Attack, MoveKind::Skill, 60);
    lay.Last().Tier = 1;
    lay.Flat(50).Box(BoxTags::Attack, MoveKind::Skill, 70);
    lay.Last().Tier = 2;
    lay.Flat(80);
    for (CampGate& gate : strip.Gates)
        gate.Attack = true;
    strip.BoxItems = {Saw, Nova, Supernova};
    for (const float x : {8.0f, 14.0f, 20.0f})
        strip.Dummies.emplace_back().StartX = x;
    strip.Needed = 3;
}

void LayVault(Layout& lay, CampStrip& strip)
{
    lay.Flat(46).Bar(MoveKind::TimedVault).Flat(30).Bar(MoveKind::TimedVault).Flat(40);
    strip.Needed = 2;
}

void LayWarmup(Layout& lay)
{
    lay.Flat(30).Wall(HighWall).Flat(24).Bar().Flat(20).Hill().Flat(20).Wall(HighWall).Flat(30).Bar().Flat(44);
}

void LayMixed(Layout& lay, CampStrip& strip)
{
    lay.Flat(30).Wall(HighWall).Flat(24).Bar().Flat(20).Hill().Flat(20).Bar().Flat(24).Wall(HighWall).Flat(24).Hill();
    lay.Flat(24).Bar().Flat(24).Wall(HighWall).Flat(30).Box(BoxTags::Defense).Flat(10).Box(BoxTags::Defense).Flat(28);
    lay.Add(Segment::Gap(5)).Flat(30).Box(BoxTags::Attack).Flat(30).Box(BoxTags::Fork).Flat(110);
    strip.BoxItems = {Shield, Balloon, Trap, Shield, Saw};
    for (const float x : {10.0f, -4.0f})
    {
        CampDummy& dummy = strip.Dummies.emplace_back();
        dummy.StartX = x;
        dummy.Input->JumpObstacles = true;
        dummy.Input->DuckBars = true;
    }
}

float ExitOf(const CampStrip& strip)
{
    const float length = strip.Track->Length();
    if (!strip.Gated() || static_cast<std::int32_t>(strip.Gates.size()) < strip.Needed)
        return length;
    const CampGate& last = strip.Gates[static_cast<std::size_t>(strip.Needed - 1)];
    return std::min(length, (last.Move == MoveKind::Dodge ? last.Start + DodgePassLead : last.End) + ExitPad);
}
}

LessonId CampGate::Lesson() const
{
    switch (Move)
    {
    case MoveKind::Jump:
    case MoveKind::TimedVault:
        return LessonId::Jump;
    case MoveKind::DoubleJump:
        return LessonId::DoubleJump;
    case MoveKind::Slam:
        return LessonId::Slam;
    case MoveKind::Slide:
        return LessonId::Slide;
    case MoveKind::Dodge:
        return LessonId::Dodge;
    case MoveKind::ItemUse:
        return LessonId::Item;
    default:
        return Tier > 1 ? LessonId::Super : LessonId::Skill;
    }
}

TutorialRules CampStrip::Rules() const
{
    TutorialRules rules;
    rules.BoxItems = BoxItems;
    rules.BotItem = None;
    return rules;
}

std::shared_ptr<const CampStrip> CampStrip::Of(CampStep step, bool isWarmup)
{
    const auto strip = std::make_shared<CampStrip>();
    Layout lay(*strip);
    switch (step)
    {
    case CampStep::Intro:
        lay.Flat(220);
        break;
    case CampStep::Jump:
        LayJump(lay, *strip);
        break;
    case CampStep::Duck:
        LayDuck(lay, *strip);
        break;
    case CampStep::Slam:
        LaySlam(lay, *strip);
        break;
    case CampStep::Box:
        LayBox(lay, *strip);
        break;
    case CampStep::Dodge:
        LayDodge(lay, *strip);
        break;
    case CampStep::Skill:
        LaySkill(lay, *strip);
        break;
    case CampStep::Vault:
        LayVault(lay, *strip);
        break;
    default:
        isWarmup ? LayWarmup(lay) : LayMixed(lay, *strip);
        break;
    }
    lay.Build();
    if (strip->Dummies.size() == 2) // of the mixed course: the second one fires near the end
    {
        strip->Dummies[1].Held = Missile;
        strip->Dummies[1].Input->UseItemAtX = strip->Track->Length() - 70;
    }
    for (CampGate& gate : strip->Gates)
        for (const ObstacleSpan& bar : strip->Track->Obstacles())
            if (gate.Move == MoveKind::TimedVault && gate.Bar == 0 && bar.Start >= gate.Start && bar.Start < gate.End)
                gate.Bar = bar.Start;
    strip->Lesson = step;
    strip->Station = isWarmup ? 0 : LessonNo(step);
    strip->SignTitle = isWarmup ? std::string_view("ISINMA") : Title(step);
    strip->ExitX = ExitOf(*strip);
    return strip;
}

std::string_view CampStrip::Title(CampStep step)
{
    constexpr std::string_view Titles[] = {"ANTRENMAN", "ZIPLA",       "EĞİL",      "SLAM", "GÜÇ",        "SAVUŞTUR",
                                           "SALDIRI",   "KARIŞIK TUR", "İLK YARIŞ", "",     "ÜSTÜNDEN AŞ"};
    const auto index = static_cast<std::size_t>(step);
    return index < std::size(Titles) ? Titles[index] : std::string_view();
}

std::string_view CampStrip::Note(CampStep step, std::int32_t gate, bool isWarmup)
{
    struct Row
    {
        CampStep Step;
        std::int32_t Gate;
        std::string_view Text;
    };
    static constexpr Row Rows[] = {
        {CampStep::Jump, -1, "Dokun = zıpla. Tutarsan daha yüksek."},
        {CampStep::Jump, 3, "Havada bir daha dokun: ÇİFT ZIPLA. Geniş boşluk böyle geçilir."},
        {CampStep::Jump, 5, "Yüksek duvar: ZIPLA'yı basılı tut."},
        {CampStep::Duck, -1, "Yerde aşağı: barın altından kay."},
        {CampStep::Duck, 4, "Karışık: duvara zıpla, bara eğil."},
        {CampStep::Slam, -1, "Tepeden zıpla, havada aşağı: SLAM.\nİnişte hız kazanırsın."},
        {CampStep::Slam, 1, "İnişi yokuşa uydur: MÜKEMMEL!\nHız ve kombo kazanırsın."},
        {CampStep::Box, -1, "Mavi kutu GÜÇ verir. Sol düğmeye düşer."},
        {CampStep::Box, 1, "YAY seni fırlatır. Engelden önce bas."},
        {CampStep::Box, 2, "KALKAN seni korur. Saldırı gelince bas."},
        {CampStep::Dodge, -1, "Turuncu halka: füze geliyor, bekle.\nYeşile dönünce EĞİL!"},
        {CampStep::Dodge, 1, "Şimdi yavaş: halka yeşile döndüğü an EĞİL."},
        {CampStep::Dodge, 2, "Gerçek hız! Halkayı izle, yeşille aynı anda bas."},
        {CampStep::Skill, -1, "Kırmızı kutu saldırı verir. SALDIRI düğmesine düşer. Devirirsen hızlanırsın."},
        {CampStep::Skill, 0, "TOPAÇ öndekini devirir. Yakından at."},
        {CampStep::Skill, 1, "Kendi yeteneğin öndekini durdurur. Kaçılmaz."},
        {CampStep::Skill, 2, "Üçlü yeteneğin herkesi durdurur. Az çıkar."},
        {CampStep::Mixed, -1, "Önce engeller, sonra eşyalar.\nBALON boşlukta, TUZAK arkana."},
        {CampStep::Mixed, 8, "Sıra eşyalarda: kutuları al, düğmelerine bas."}, // behind the last obstacle
        {CampStep::Vault, -1, "Üstünden aş: bara son anda ZIPLA. Hız kazanırsın."},
    };
    if (isWarmup && step == CampStep::Mixed && gate < 0)
        return "Isınma: 20 saniye, sonra yarış.";
    const auto* const found =
        std::ranges::find_if(Rows, [&](const Row& row) { return row.Step == step && row.Gate == gate; });
    return found == std::end(Rows) ? std::string_view() : found->Text;
}

std::int32_t CampStrip::LessonNo(CampStep step)
{
    return step == CampStep::Vault ? 8 : Meta::Camp::IsCore(step) ? static_cast<std::int32_t>(step) : 0;
}

bool CampStrip::Glides(CampStep step, bool isOrdered, bool isChained)
{
    return isOrdered && !isChained && (step == CampStep::Intro || Meta::Camp::IsLesson(step));
}
}
