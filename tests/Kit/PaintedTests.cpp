#include "Core/Clan/ClanFlag.h"
#include "Kit/ClanFlag/ClanFlagShape.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Medallion.h"
#include "Kit/Painted/FlagGlyph.h"
#include "Kit/Painted/RingGauge.h"
#include "Kit/Painted/ScopeGlyph.h"
#include "Kit/Painted/WheelDisc.h"
#include "Kit/ScreenFixture.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
using Core::Clan::ClanFlag;

namespace
{
constexpr ClanFlag Full{.Shape = 2, .Pattern = 1, .Emblem = 3, .Frame = 1, .Edge = 1, .Corner = 1, .Season = 1};

class PaintedTest : public ScreenTest
{
protected:
    int PaintedIn(int frames)
    {
        int painted = 0;
        for (int i = 0; i < frames; ++i)
        {
            Frames(1);
            Panel.Draw(1920, 1080);
            painted += Panel.LastWork().Painted;
        }
        return painted;
    }
};
}

TEST(ClanFlagMesh, LaysTheEmblemOnTheClothAndFadesItsFreeEnd)
{
    Ui::Mesh mesh;
    const auto build = [&](const ClanFlag& flag, Rect area, float amplitude = 0)
    {
        ClanFlagPalette white;
        for (Color* const color : {&white.Ground, &white.Emblem, &white.Pole, &white.Top})
            *color = {0.5f, 0.5f, 0.5f, 1};
        ClanFlagMesh::Build(mesh, flag, white, area, {.Time = 1, .Amplitude = amplitude});
    };
    build({.Shape = 1}, {0, 0, 480, 400});
    // The emblem's middle: 15, 14 on the cloth, which begins at 4.1, 4.6.
    const auto isMiddle = [](const auto& vertex) { return Length(vertex.Position - Vec2{191, 186}) < 0.01f; };
    EXPECT_TRUE(std::ranges::any_of(mesh.Vertices, isMiddle));
    const auto byX = [](const auto& vertex) { return vertex.Position.X; };
    const float freeEnd = byX(*std::ranges::max_element(mesh.Vertices, {}, byX));
    for (const auto& vertex : mesh.Vertices)
    {
        EXPECT_EQ(vertex.Tint.R, 128) << "light or shade without wind";
        EXPECT_TRUE(vertex.Position.X < freeEnd || vertex.Tint.A == 0);
    }

    build(Full, {0, 0, 480, 400}, 0.5f);
    EXPECT_LE(mesh.Vertices.size(), std::size_t{ClanFlagMesh::MaxVertices}) << "its room grows in mid-frame";
    EXPECT_LE(mesh.Indices.size(), std::size_t{ClanFlagMesh::MaxIndices});

    build(Full, {0, 0, 0, 400});
    EXPECT_TRUE(mesh.Vertices.empty());
    build({.Shape = 6}, {0, 0, 480, 400});
    EXPECT_TRUE(mesh.Vertices.empty());

    ClanFlagMesh::BuildGlyph(mesh, 5, Color::White(), {0, 0, 100, 60});
    EXPECT_EQ(mesh.Vertices[0].Position, (Vec2{20, 0}));
    EXPECT_EQ(mesh.Vertices[2].Position, (Vec2{80, 60}));
}

TEST(ClanFlagShape, CutsTheClothAsEachShapeSays)
{
    struct Case
    {
        std::int32_t Shape;
        float U;
        std::vector<float> Bounds; // of all bands, from the top
    };
    for (const auto& [shape, u, wanted] : {Case{0, 1, {10 / 28.0f, 10 / 28.0f}},
                                           {2, 1, {0, 0, 0, 0, 1, 1, 1, 1}},
                                           {4, 1, {0, 0, 0.5f, 0.5f, 0.5f, 0.5f, 1, 1}},
                                           {5, 0, {0, 4 / 28.0f}},
                                           {5, 0.5f, {0, 0.25f}},
                                           {9, 0.3f, {0, 0.25f, 0.25f, 0.5f}}})
    {
        const auto bands = ClanFlagShape::Bounds(shape, u);
        for (std::size_t i = 0; i < wanted.size(); ++i)
            EXPECT_NEAR(i % 2 == 0 ? bands[i / 2].Top : bands[i / 2].Bottom, wanted[i], 1e-5f) << shape << " " << i;
    }
}

TEST_F(PaintedTest, AFlagWavesOnlyWhileThereIsOneToSee)
{
    auto view = std::make_shared<ClanFlagView>(true);
    view->SetCode("0102030410050100010101");
    EXPECT_EQ(view->Flag().Emblem, 3);
    EXPECT_NEAR(view->Phase(), 5.92f, 1e-4f);
    EXPECT_FALSE(view->Animating()); // on no panel yet
    view->SetStyle("width: 96px; height: 80px");
    Root->Add(view);
    Frames(3);
    EXPECT_TRUE(view->Animating());
    view->SetGlyph(5);
    EXPECT_FALSE(view->Animating());
    view->SetGlyph(-1);
    EXPECT_TRUE(view->Animating());
    view->SetWave(false);
    EXPECT_FALSE(view->Animating());
    view->SetWave(true);
    EXPECT_TRUE(view->Animating());
    Services::MotionSettings::SetReduced(true);
    EXPECT_FALSE(view->Animating());
    for (const char* const wrong : {"010203041005010001010", "01020304100501000101x1", "0102030410050300010101"})
    {
        view->SetCode(wrong);
        EXPECT_FALSE(view->HasFlag()) << wrong;
    }
}

TEST(FlagGlyph, IsAsWideAsItsCountrysFlag)
{
    for (const auto& [code, height, width] :
         {std::tuple{"tr", 24.0f, 34.0f}, {"IS", 22.0f, 29.0f}, {"AT", 11.0f, 14.0f}, {"AT", 9.0f, 12.0f}})
    {
        Ui::Panel panel;
        auto* const flag = panel.Root().Add<FlagGlyph>(code, height);
        panel.Update();
        EXPECT_EQ(flag->LayoutRect().Width, width) << code;
    }
    EXPECT_TRUE(FlagGlyph::Known("se"));
    for (const char* const unknown : {"", "GB", "SWE"})
        EXPECT_FALSE(FlagGlyph::Known(unknown));
}

TEST_F(PaintedTest, AGaugePaintsAgainOnlyWhenItLooksDifferent)
{
    auto* const gauge = Root->Add<RingGauge>();
    gauge->SetStyle("width: 80px; height: 80px");
    gauge->SetFraction(0.5f);
    EXPECT_GT(PaintedIn(3), 0);
    gauge->SetFraction(0.501f);
    gauge->SetFillColor(Color::White());
    EXPECT_EQ(PaintedIn(3), 0);
    gauge->SetFraction(0.503f);
    EXPECT_EQ(PaintedIn(3), 1);
    gauge->SetFraction(1.7f);
    EXPECT_EQ(gauge->Fraction(), 1);
}

TEST_F(PaintedTest, SomeSignsLeaveTheirMiddleFree)
{
    auto* const box = Root->Add<BoxGlyph>();
    auto* const ring = Root->Add<ProgressRing>();
    for (Ui::Element* const sign : {static_cast<Ui::Element*>(box), static_cast<Ui::Element*>(ring)})
        sign->SetStyle("width: 100px; height: 100px; color: #FF0000; border-color: #FF0000");
    const auto redAt = [this](Vec2 place)
    {
        Frames(2);
        return _application.Capture().At(static_cast<int>(place.X), static_cast<int>(place.Y)).R;
    };
    EXPECT_GT(redAt({50, 20}), 200); // the box's gold
    box->SetOutline(true);
    EXPECT_LT(redAt({50, 20}), 20);
    ring->SetValue(1);
    EXPECT_LT(redAt({50, 120}), 20); // inside the ring
    ring->SetThickness(40);
    EXPECT_GT(redAt({50, 120}), 200);
    ring->SetThickness(120); // more than there is room for
    EXPECT_LT(redAt({50, 120}), 20);
}

TEST_F(PaintedTest, AWheelPutsEachLabelIntoTheMiddleOfItsSlice)
{
    const auto slice = [](const char* kind, std::int32_t weight)
    { return Core::Meta::WheelSlice{.Weight = weight, .Kind = kind, .Rarity = {}}; };
    const std::vector slices = {slice("coins", 50), slice("coins", 25), slice("gems", 25)};
    const auto label = [](const Core::Meta::WheelSlice&) { return std::make_shared<Ui::Label>("x"); };

    auto* const disc = Root->Add<WheelDisc>();
    disc->SetStyle("width: 400px; height: 400px");
    disc->SetSlices(slices, label);
    Frames(4);
    const auto labels = disc->All("wheel-disc__label");
    ASSERT_EQ(labels.size(), 3U);
    EXPECT_EQ(labels[0]->Resolved().Left, Ui::Length(328)); // 200 + 200 * 0.64 to the right
    EXPECT_EQ(labels[0]->Resolved().Width, Ui::Length(170));
    EXPECT_EQ(labels[1]->Resolved().Rotate, 225);
    EXPECT_FALSE(disc->FillOf(0) == disc->FillOf(1));

    disc->SetSlices(slices);
    EXPECT_TRUE(disc->All("wheel-disc__label").empty());
    auto* const mini = Root->Add<WheelDisc>(true);
    mini->SetSlices(slices, label);
    EXPECT_EQ(mini->Count(), 0);
}

TEST(Medallion, TellsWhatABadgeIsWorth)
{
    using enum MedalTier;
    for (const auto& [id, look] :
         {std::pair<const char*, Medallion::Look>{"L3.4", {Violet, "league", "icon--league-4"}},
          {"L3.9", {Violet, "league", "icon--league-5"}},
          {"E2.7", {Violet, "elite", "medal__icon--laurel", "7"}},
          {"E2.0", {Violet, "elite", "medal__icon--laurel"}},
          {"F10", {Silver, "friendly", "medal__icon--friendly"}},
          {"V7", {Bronze, "ink", "medal__icon--flag"}},
          {"V500", {Gold, "ink", "medal__icon--flag"}},
          {"C12.3", {Bronze, "cup", "medal__icon--medal"}},
          {"Y10", {Gold, "invite", "medal__icon--signpost"}},
          {"R2", {Silver, "lock", "medal__icon--lock"}}})
        EXPECT_EQ(Medallion::LookOf(id), look) << id;
}
}
