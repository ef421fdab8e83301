#include "UI/Story/LessonPreview.h"

#include <algorithm>
#include <cmath>

#include "Engine/Clock.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
using Core::Meta::CampStep;

namespace
{
constexpr double RoundSeconds = 2.4;
constexpr std::int64_t RepaintMs = 33;
constexpr float GroundY = 100;
constexpr float RunnerY = 91; // its middle, on the ground
constexpr float DuckedY = 93;

constexpr std::array<std::string_view, 17> ColorNames = {
    "--lp-ink",   "--lp-runner",  "--lp-grass",  "--lp-wood",  "--lp-bar",   "--lp-post",
    "--lp-crate", "--lp-wait",    "--lp-now",    "--lp-skill", "--lp-dummy", "--lp-white",
    "--lp-guc",   "--lp-saldiri", "--lp-course", "--lp-peaks", "--lp-meadow"};

// What tells a move without motion, by its step.
constexpr std::array<float, 11> KeyMoments = {0.55f, 0.5f, 0.55f, 0.7f, 0.75f, 0.8f, 0.25f, 0.55f, 0.55f, 0.55f, 0.59f};

Vec2 Quad(Vec2 a, Vec2 over, Vec2 b, float t)
{
    return Lerp(Lerp(a, over, t), Lerp(over, b, t), t);
}
Vec2 OnCircle(Vec2 centre, float radius, float degrees)
{
    return centre + Vec2{std::cos(degrees * Radians), std::sin(degrees * Radians)} * radius;
}
}

LessonPreview::LessonPreview() : Element("lesson-preview")
{
    SetPickable(false);
    OnPaint([this](Ui::Painter& painter) { Draw(painter); });
    On(Ui::EventKind::StyleResolved, [this](Ui::UiEvent&) { ReadColors(); });
}

void LessonPreview::ReadColors()
{
    static_assert(ColorNames.size() == Named);
    for (std::size_t i = 0; i < Named; ++i)
        _colors[i] = CustomColor(ColorNames[i]).value_or(_colors[i]);
    _colors[RunnerShade] = Lerp(_colors[Runner], _colors[Line], 0.35f);
    _colors[RunnerHair] = Lerp(_colors[Runner], _colors[White], 0.65f);
    _colors[RunnerTrace] = _colors[Runner].WithAlpha(0.4f * _colors[Runner].A);
    _colors[DummyShade] = Lerp(_colors[Dummy], _colors[Line], 0.35f);
    _colors[DummyHair] = Lerp(_colors[Dummy], _colors[White], 0.65f);
    Repaint();
}

void LessonPreview::Show(CampStep step)
{
    if (_step == step)
        return;
    _step = step;
    _since = Clock::Frame().Real;
    Repaint();
}

void LessonPreview::Play(bool isOn)
{
    _tick.Cancel();
    if (isOn)
        _tick = Every(RepaintMs, [this] { Repaint(); });
    _since = Clock::Frame().Real;
    Repaint();
}

void LessonPreview::Draw(Ui::Painter& painter)
{
    const Rect area = ContentRect();
    if (!(area.Width > 1 && area.Height > 1))
        return;
    _painter = &painter;
    painter.LineJoin = Ui::LineJoin::Round;
    painter.LineCap = Ui::LineCap::Round;
    _scale = std::min(area.Width / Size.X, area.Height / Size.Y);
    _origin = {area.X + (area.Width - Size.X * _scale) / 2, area.Bottom() - Size.Y * _scale};
    const bool isStill = Services::MotionSettings::Reduced();
    DrawScene(isStill ? KeyMoments[static_cast<std::size_t>(_step)]
                      : static_cast<float>(std::fmod(Clock::Frame().Real - _since, RoundSeconds) / RoundSeconds));
    _painter = nullptr;
}

void LessonPreview::DrawScene(float t)
{
    Backdrop();
    switch (_step)
    {
    case CampStep::Jump:
        return DrawJump(t);
    case CampStep::Duck:
        return DrawDuck(t);
    case CampStep::Slam:
        return DrawSlam(t);
    case CampStep::Box:
        return DrawBox(t);
    case CampStep::Dodge:
        return DrawDodge(t);
    case CampStep::Skill:
        return DrawSkill(t);
    case CampStep::Mixed:
        return DrawMixed(t);
    case CampStep::Vault:
        return DrawVault(t);
    default:
        return Ground();
    }
}

void LessonPreview::DrawJump(float t)
{
    constexpr Vec2 From{26, RunnerY}, Over{87, 4}, To{148, RunnerY};
    Ground();
    Logs(87, 8);
    Dashes(18, From, Over, To);
    Ghost(From);
    PutRunner(Quad(From, Over, To, SmoothStep(t)));
}

void LessonPreview::DrawDuck(float t)
{
    Ground();
    for (const float x : {80.0f, 128.0f})
        Box(x, 67, 6, 33, Post, 1.6f);
    Hurdle(76, 56, 62);
    const float x = 18 + 144 * t;
    const bool isUnder = x > 66 && x < 146;
    PutRunner({x, isUnder ? DuckedY : RunnerY}, isUnder);
    if (!isUnder)
        return;
    Stroke({{x - 18, 87}, {x - 30, 87}}, Line, 2);
    Stroke({{x - 16, 93}, {x - 34, 93}}, Line, 2);
}

void LessonPreview::DrawSlam(float t)
{
    Ground({0, 62}, {{{46, 50}, {76, 70}}, {{124, 87}, {172, 104}}});
    const float fall = Clamp01(t / 0.6f);
    const float y = 22 + 50 * fall * fall;
    PutRunner({108, y});
    if (t < 0.6f)
    {
        Stroke({{108, y + 14}, {108, y + 30}}, Line, 3);
        Stroke({{102, y + 24}, {108, y + 30}, {114, y + 24}}, Line, 3);
        return;
    }
    Stroke({{95, 80}, {86, 81}}, Wait, 2.6f);
    Stroke({{121, 85}, {130, 89}}, Wait, 2.6f);
    Stroke({{110, 90}, {111, 97}}, Wait, 2.6f);
}

void LessonPreview::DrawBox(float t)
{
    constexpr Vec2 Item{87, 81}, Button{30, 30};
    Ground();
    Box(70, 64, 34, 34, Power, 2.2f);
    Star(Item, 11, 5, White);
    Ball(Button, 15, 15, White, 2.4f);
    PutRunner({20 + 44 * Clamp01(2 * t), RunnerY});
    if (t >= 0.5f)
        Star(Quad(Item, {60, 20}, Button, SmoothStep((t - 0.5f) / 0.35f)), 9, 4, Power);
}

void LessonPreview::DrawDodge(float t)
{
    constexpr float Moment = 0.72f;
    const bool isNow = t >= Moment;
    Ground();
    Ring({58, 84}, 34 - 17 * Clamp01(t / Moment), isNow ? Now : Wait, isNow ? 5 : 3);
    PutRunner({58, isNow ? DuckedY : RunnerY}, isNow);
    // It comes from behind, waits there, and flies over who ducks.
    const float x = isNow ? 36 + 720 * (t - Moment) : 36 * SmoothStep(t / 0.4f);
    Shape({{{x, 70}, {x - 8, 64}, {x - 34, 64}, {x - 34, 76}, {x - 8, 76}}}, Bar, 2);
    Shape({{{x - 34, 64}, {x - 42, 59}, {x - 42, 81}, {x - 34, 76}}}, Crate, 1.8f);
    Stroke({{x - 46, 70}, {x - 58, 70}}, Line, 2);
}

void LessonPreview::DrawSkill(float t)
{
    Ground();
    const float pulse = 0.85f + 0.25f * std::sin(2 * Pi * t);
    Star({54, 84}, 24 * pulse, 11 * pulse, Skill);
    PutRunner({54, RunnerY});
    for (const float offset : {0.0f, 30.0f})
        Ring({68 + std::fmod(60 * t + offset, 60.0f), 84}, 10, Skill, 2.6f, -60, 60);
    for (const float x : {132.0f, 156.0f})
        PutRacer({x, RunnerY}, {1, 1}, Dummy, DummyShade, DummyHair);
    Box(150, 8, 20, 20, Attack, 1.8f);
    const auto bolt = [](float x, float y) { return Vec2{160, 18} + Vec2{x, y} * 0.6f; };
    Shape({{bolt(3, -12), bolt(-5, 1), bolt(1, 1), bolt(-2, 11), bolt(7, -2), bolt(1, -2)}}, White, 1.6f);
}

void LessonPreview::DrawMixed(float t)
{
    constexpr Vec2 Start{8, 92}, Over{41, 36}, Landing{70, 92}, Hill{120, 92}, OverHill{142, 66}, End{166, 86};
    Ground({0, GroundY},
           {{{62, GroundY}, {124, GroundY}}, {{143, 78}, {162, GroundY}}, {{167, GroundY}, {172, GroundY}}});
    Logs(41, 7);
    for (const float x : {80.0f, 106.0f})
        Box(x, 70, 5, 30, Post, 1.4f);
    Hurdle(76, 61, 39);
    Dashes(9, Start, Over, Landing);
    Stroke({Landing, Hill}, Line, 2);
    Dashes(7, Hill, OverHill, End);
    Shape({{{150, 26}, {144, 22}, {126, 22}, {126, 30}, {144, 30}}}, Bar, 1.8f);

    constexpr Vec2 Raised{0, -1};
    if (t < 0.35f)
        return PutRunner(Quad(Start, Over, Landing, t / 0.35f) + Raised);
    if (t >= 0.7f)
        return PutRunner(Quad(Hill, OverHill, End, (t - 0.7f) / 0.3f) + Raised);
    const float x = 70 + 50 * (t - 0.35f) / 0.35f;
    const bool isUnder = x > 72 && x < 118;
    PutRunner({x, isUnder ? DuckedY : RunnerY}, isUnder);
}

void LessonPreview::DrawVault(float t)
{
    constexpr Vec2 From{74, RunnerY}, Over{116, -30}, To{158, RunnerY};
    Ground();
    Box(40, 98, 30, 4, Wait, 0);
    Box(72, 96, 4, 8, Now, 0);
    for (const float x : {104.0f, 123.0f})
        Box(x, 67, 5, 33, Post, 1.6f);
    Hurdle(100, 56, 32);
    Dashes(18, From, Over, To);
    Ghost(From);
    if (t < 0.4f)
        return PutRunner({14 + 60 * t / 0.4f, RunnerY});
    if (t < 0.78f)
        return PutRunner(Quad(From, Over, To, SmoothStep((t - 0.4f) / 0.38f)));
    const float x = 158 + 22 * (t - 0.78f) / 0.22f;
    PutRunner({x, RunnerY});
    Stroke({{x - 16, 86}, {x - 30, 86}}, Wait, 2.6f);
    Stroke({{x - 14, 94}, {x - 34, 94}}, Wait, 2.6f);
}

// ---- What scenes are made of

void LessonPreview::Finish(Ink fill, float outline)
{
    _painter->ClosePath();
    _painter->FillColor = _colors[fill];
    _painter->Fill();
    if (outline <= 0)
        return;
    _painter->StrokeColor = _colors[Line];
    _painter->LineWidth = outline * _scale;
    _painter->Stroke();
}

void LessonPreview::Box(float x, float y, float width, float height, Ink fill, float outline)
{
    Shape({{{x, y}, {x + width, y}, {x + width, y + height}, {x, y + height}}}, fill, outline);
}

void LessonPreview::Ball(Vec2 centre, float width, float height, Ink fill, float outline)
{
    constexpr float Round = 0.5523f; // handles that make a quarter of a circle
    const auto at = [&](float x, float y) { return P(centre.X + x * width, centre.Y + y * height); };
    _painter->BeginPath();
    _painter->MoveTo(at(1, 0));
    _painter->BezierTo(at(1, Round), at(Round, 1), at(0, 1));
    _painter->BezierTo(at(-Round, 1), at(-1, Round), at(-1, 0));
    _painter->BezierTo(at(-1, -Round), at(-Round, -1), at(0, -1));
    _painter->BezierTo(at(Round, -1), at(1, -Round), at(1, 0));
    Finish(fill, outline);
}

void LessonPreview::Ring(Vec2 centre, float radius, Ink color, float width, float from, float to)
{
    _painter->BeginPath();
    _painter->Arc(P(centre.X, centre.Y), radius * _scale, from, to);
    _painter->StrokeColor = _colors[color];
    _painter->LineWidth = width * _scale;
    _painter->Stroke();
}

void LessonPreview::Star(Vec2 centre, float outer, float inner, Ink fill)
{
    std::array<Vec2, 10> points;
    for (std::size_t i = 0; i < points.size(); ++i)
        points[i] = OnCircle(centre, i % 2 == 0 ? outer : inner, static_cast<float>(i) * 36 - 90);
    Shape(points, fill, 2);
}

void LessonPreview::Shape(std::span<const Vec2> points, Ink fill, float outline)
{
    _painter->BeginPath();
    for (const Vec2 point : points)
        _painter->LineTo(P(point.X, point.Y)); // the first begins the path
    Finish(fill, outline);
}

void LessonPreview::Stroke(std::initializer_list<Vec2> points, Ink color, float width)
{
    _painter->BeginPath();
    for (const Vec2 point : points)
        _painter->LineTo(P(point.X, point.Y));
    _painter->StrokeColor = _colors[color];
    _painter->LineWidth = width * _scale;
    _painter->Stroke();
}

void LessonPreview::Dashes(int count, Vec2 from, Vec2 over, Vec2 to)
{
    const auto at = [&](int i) { return Quad(from, over, to, static_cast<float>(i) / static_cast<float>(2 * count)); };
    for (int i = 0; i < 2 * count; i += 2)
        Stroke({at(i), at(i + 1)}, Line, 2);
}

void LessonPreview::Logs(float x, float radius)
{
    const float low = GroundY - radius;
    for (const Vec2 end : {Vec2{x - radius, low}, {x + radius, low}, {x, low - std::sqrt(3.0f) * radius}})
    {
        Ball(end, radius, radius, Wood, 2);
        Ball(end, 0.66f * radius, 0.66f * radius, Crate, 0);
        Ball(end, 0.3f * radius, 0.3f * radius, White, 0);
    }
}

void LessonPreview::Hurdle(float x, float y, float width)
{
    constexpr float Height = 11, Stripe = 8, Slant = 4;
    Box(x, y, width, Height, Bar, 2);
    for (float at = x + Stripe; at + Stripe < x + width; at += 2 * Stripe)
        Shape(
            {{{at, y + 1}, {at + Stripe, y + 1}, {at + Stripe - Slant, y + Height - 1}, {at - Slant, y + Height - 1}}},
            White, 0);
}

void LessonPreview::Backdrop()
{
    Shape({{{-10, 100}, {10, 66}, {20, 76}, {38, 48}, {56, 74}, {64, 66}, {88, 100}}}, Peaks, 0);
    Shape({{{92, 100}, {116, 62}, {126, 72}, {146, 44}, {166, 76}, {172, 70}, {182, 100}}}, Peaks, 0);
    Ball({40, 104}, 74, 22, Meadow, 0);
    Ball({146, 106}, 66, 20, Meadow, 0);
    for (const Vec2 puff : {Vec2{98, 16}, {106, 12}, {115, 16}})
        Ball(puff, 8, 4.5f, White, 0);
}

// Light on top and green before it, as the courses of the race are.
void LessonPreview::Ground(Vec2 from, std::initializer_list<Bend> bends)
{
    constexpr float Width = 9;
    const auto follow = [&](float below)
    {
        _painter->BeginPath();
        _painter->MoveTo(P(from.X, from.Y + below));
        for (const Bend& bend : bends)
            _painter->QuadraticTo(P(bend.Over.X, bend.Over.Y + below), P(bend.To.X, bend.To.Y + below));
    };
    for (const auto& [below, fill] : {std::pair{0.0f, Course}, {Width, Grass}})
    {
        follow(below);
        _painter->LineTo(P(Size.X, Size.Y));
        _painter->LineTo(P(0, Size.Y));
        Finish(fill, 0);
        follow(below);
        _painter->StrokeColor = _colors[Line];
        _painter->LineWidth = 2 * _scale;
        _painter->Stroke();
    }
}

void LessonPreview::Ground()
{
    Ground({0, GroundY}, {{{Size.X / 2, GroundY}, {Size.X, GroundY}}});
}

void LessonPreview::Ghost(Vec2 at)
{
    Ball(at, 10, 9, RunnerTrace, 0);
}

void LessonPreview::PutRunner(Vec2 at, bool isDucked)
{
    PutRacer(at, isDucked ? Vec2{1.2f, 0.78f} : Vec2{1, 1}, Runner, RunnerShade, RunnerHair);
}

void LessonPreview::PutRacer(Vec2 at, Vec2 size, Ink body, Ink shade, Ink hair)
{
    constexpr float Stride = 0.3f; // steps go by the way
    const auto on = [&](float x, float y) { return at + Vec2{x * size.X, y * size.Y}; };
    const float swing = std::sin(Stride * at.X);
    Ball(on(-4.5f - 2 * swing, 2), 2.3f, 2.3f, hair, 1.6f);
    for (const float foot : {0.0f, Pi})
        Ball(on(1 + 5 * std::sin(Stride * at.X + foot), 8 - std::max(0.0f, 2 * std::cos(Stride * at.X + foot))), 3.6f,
             2.3f, hair, 1.6f);
    Ball(on(0, 3), 5.6f * size.X, 5.4f * size.Y, body, 2);
    Ball(on(2, 3.6f), 2.8f * size.X, 3.2f * size.Y, hair, 0);
    Ball(on(6 + 2 * swing, 2.4f), 2.3f, 2.3f, hair, 1.6f);
    Shape({{on(-7, -11), on(-4, -19), on(-10, -25), on(2, -22), on(5, -17), on(9.5f, -21), on(9, -11)}}, hair, 2);
    Ball(on(0.6f, -8), 9.6f * size.X, 8.8f * size.Y, shade, 2.2f);
    Ball(on(1.6f, -8.8f), 7.8f * size.X, 7 * size.Y, body, 0);
    for (const float x : {2.4f, 7.8f})
    {
        Ball(on(x, -9.6f), 2.9f, 3.4f * size.Y, White, 0);
        Ball(on(x + 0.9f, -9.4f), 1.5f, 2 * size.Y, Line, 0);
    }
    Ball(on(5.4f, -4), 2, 1.4f * size.Y, Line, 0);
}
}
