#pragma once

#include <array>
#include <initializer_list>
#include <span>
#include <string_view>

#include "Core/Meta/Story/Camp.h"
#include "Engine/Ui/Element.h"
#include "Engine/Ui/Painter.h"

namespace Tornik::UI
{
// A cartoon of one move of the training, over and over, on the course of the first world. Its colours are the style
// sheet's, so that they are those of the race.
class LessonPreview final : public Ui::Element
{
public:
    static constexpr Vec2 Size{172, 126}; // in which scenes are drawn

    LessonPreview();
    void Show(Core::Meta::CampStep step); // from its beginning, unless it is shown already
    void Play(bool isOn);

private:
    enum Ink : std::uint8_t
    {
        Line,
        Runner,
        Grass,
        Wood,
        Bar,
        Post,
        Crate,
        Wait,
        Now,
        Skill,
        Dummy,
        White,
        Power,
        Attack,
        Course,
        Peaks,
        Meadow,
        Named, // in the style sheet; the others are mixed from them
        RunnerShade = Named,
        RunnerHair,
        RunnerTrace,
        DummyShade,
        DummyHair,
        Inks
    };
    struct Bend
    {
        Vec2 Over, To;
    };

    void ReadColors();
    void Draw(Ui::Painter& painter);
    void DrawScene(float t); // 0..1 of a round
    void DrawJump(float t);
    void DrawDuck(float t);
    void DrawSlam(float t);
    void DrawBox(float t);
    void DrawDodge(float t);
    void DrawSkill(float t);
    void DrawMixed(float t);
    void DrawVault(float t);

    // ---- In the scenes' own units
    [[nodiscard]] Vec2 P(float x, float y) const { return _origin + Vec2{x, y} * _scale; }
    void Finish(Ink fill, float outline); // the path that was begun
    void Box(float x, float y, float width, float height, Ink fill, float outline);
    void Logs(float x, float radius);
    void Hurdle(float x, float y, float width);
    void Ball(Vec2 centre, float width, float height, Ink fill, float outline);
    void Ring(Vec2 centre, float radius, Ink color, float width, float from = 0, float to = 360);
    void Star(Vec2 centre, float outer, float inner, Ink fill);
    void Shape(std::span<const Vec2> points, Ink fill, float outline);
    void Stroke(std::initializer_list<Vec2> points, Ink color, float width);
    void Dashes(int count, Vec2 from, Vec2 over, Vec2 to);
    void Backdrop();
    void Ground(Vec2 from, std::initializer_list<Bend> bends);
    void Ground();
    void Ghost(Vec2 at); // where the runner comes from
    void PutRunner(Vec2 at, bool isDucked = false);
    void PutRacer(Vec2 at, Vec2 size, Ink body, Ink shade, Ink hair);

    Core::Meta::CampStep _step = Core::Meta::CampStep::Jump;
    double _since = 0; // real time
    Ui::Job _tick;
    std::array<Color, Inks> _colors{};

    // While it is painted.
    Ui::Painter* _painter = nullptr;
    Vec2 _origin;
    float _scale = 1;
};
}
