/*
 * Sets figures up in rows before a camera, one for each pair of character and look. Started reads
 * the words, chooses characters and looks, and sizes grid and camera by their number; Frame then
 * gives the figures the same pose each time, so they stand still. The slot steers it all: without
 * one the looks are clips, with one they are items of that slot. It has to be read before
 * ChooseLooks and AddFigure, which both go by it.
 */
#include "Trials/Shows/CharacterShow.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Core/Race/Element.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Scene.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerView.h"
#include "Services/AutoTest.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/ElementThemes.h"
#include "Track/Look/BiomeEnvironment.h"
#include "Trials/NamedWords.h"

namespace Tornik::UI
{
using Runner::CastRig;
using Runner::RigClip;

namespace
{
constexpr float FieldOfView = 20;     // degrees
constexpr float FacingTheViewer = 30; // degrees, on top of how figures stand in a race
// The slots below this one are worn on the body. The number is therefore also the length of the
// list that AddFigure hands to SetCosmetics, and it must agree with the slots of the catalog.
constexpr int VehicleSlot = 4;
constexpr int FlyerSlot = 5;

// A clip in neither list, such as Slide, gets the running face, except Dizzy, which has its own.
CastRig::Face FaceOf(RigClip clip)
{
    constexpr std::array sad = {RigClip::Hit, RigClip::Tumble, RigClip::Slip, RigClip::Lose};
    constexpr std::array glad = {RigClip::Win, RigClip::Dance, RigClip::Pose, RigClip::Flip, RigClip::Ride};
    const auto has = [clip](const auto& list) { return std::find(list.begin(), list.end(), clip) != list.end(); };
    return has(sad)                 ? CastRig::Face::Hit
           : has(glad)              ? CastRig::Face::Win
           : clip == RigClip::Dizzy ? CastRig::Face::Dizzy
                                    : CastRig::Face::Run;
}

// A strip of ground for the feet of one row.
void AddGround(Object& stage, float y, float width)
{
    // One mesh serves all rows, as the box is one unit wide and each ground stretches it to its
    // width. It is made on the first call and never destroyed, so nothing of it is torn down when
    // the program ends.
    static const auto& strip = []() -> const MeshPtr&
    {
        MeshData box = Shapes::Box({1, 0.1f, 1.4f});
        Shapes::Paint(box, Color::FromHex(0xFFE094));
        return *new MeshPtr(std::make_shared<Mesh>("Strip", std::move(box)));
    }();
    Object& ground = stage.AddChild("Ground");
    // The box is 0.1 thick; lowered by half of that, its top lies at y, where the feet are.
    ground.SetLocal({0, y - 0.05f, 0.1f}, {}, {width, 1, 1});
    ground.Add<MeshRenderer>(strip, Material::Find("Toon"));
}

void AddCamera(Object& stage, float width, float height)
{
    auto& camera = stage.AddChild("Camera").Add<Camera>();
    camera.IsMain = true;
    camera.FieldOfView = FieldOfView;
    // Half of what must be seen: the height, or what the width needs at 16:9 if that is more, with
    // 2% to spare. Width 16 and height 5 give 9 / 2 * 1.02 = 4.59, and half of the 20 degrees puts
    // the camera about 26 units back.
    const float half = std::max(height, width / 16 * 9) / 2 * 1.02f;
    camera.Owner().SetLocalPosition({0, 0, -half / std::tan(FieldOfView / 2 * Radians)});
}
}

std::vector<CharacterShow::Look> CharacterShow::ChooseLooks() const
{
    std::vector<Look> looks;
    if (_slot >= 0)
    {
        // Pages count from 1, and a number below that is the first page. Page 3 skips two times
        // Columns items.
        int skipped = TruncateToInt(std::max(AutoTest::NumberAfter(_command, "page"), 1.0) - 1) * Columns;
        for (const auto& row : Services::CosmeticCatalog::OfTheGame().Items())
            if (static_cast<int>(row.Slot) == _slot && skipped-- <= 0 && looks.size() < Columns)
                looks.push_back({.Item = row.Id + AutoTest::WordAfter(_command, "in")});
        return looks;
    }
    const auto& names = Runner::RigClipNames;
    const auto clip = std::find(names.begin(), names.end(), AutoTest::WordAfter(_command, "clip"));
    // One clip at evenly spread times, from 0 to just below 1. A name that isn't in the list gives
    // no looks here, and the mixed set below steps in.
    for (int i = 0; i < Columns && clip != names.end(); ++i)
        looks.push_back({static_cast<RigClip>(clip - names.begin()), static_cast<float>(i) / Columns, {}});
    if (looks.empty())
        looks = {{RigClip::Idle, 0.1f, {}},  {RigClip::Run, 0.1f, {}},   {RigClip::Jump, 0.15f, {}},
                 {RigClip::Flip, 0.25f, {}}, {RigClip::Slide, 0.5f, {}}, {RigClip::Slam, 0.5f, {}},
                 {RigClip::Hit, 0.3f, {}},   {RigClip::Dizzy, 0.2f, {}}, {RigClip::Ride, 0.1f, {}},
                 {RigClip::Win, 0.3f, {}},   {RigClip::Lose, 0.3f, {}},  {RigClip::Dance, 0.4f, {}}};
    return looks;
}

void CharacterShow::Started()
{
    Object& stage = Owner();
    stage.Scene().Environment.HasFog = false;
    Track::BiomeEnvironment::AddSun(stage.AddChild("Sun"));

    // -1 stands for no slot, as 0 is a slot of its own.
    _slot = AutoTest::HasWord(_command, "slot") ? TruncateToInt(AutoTest::NumberAfter(_command, "slot")) : -1;
    const auto only = AutoTest::CharacterOf(_command);
    std::vector<Core::Element> elements;
    // Without a name in the line each element is compared with itself, so all of them pass.
    for (std::size_t i = 0; i < Core::ElementNames.size(); ++i)
        if (const auto element = static_cast<Core::Element>(i); element == only.value_or(element))
            elements.push_back(element);
    const std::vector<Look> looks = ChooseLooks();

    // Two characters side by side in five rows; one alone in two.
    const std::size_t perRow = elements.size() == 1 ? (looks.size() + 1) / 2 : 2 * looks.size();
    // Rounded up, so a row that isn't full still counts. One character with 12 looks gets 6 to a
    // row and (12 + 5) / 6 = 2 rows; five characters get 24 to a row and (60 + 23) / 24 = 3.
    const std::size_t rows = (elements.size() * looks.size() + perRow - 1) / std::max<std::size_t>(perRow, 1);
    const float tall = _slot == FlyerSlot ? 3.4f : _slot == VehicleSlot ? 2.6f : 1.95f;
    const float wide = _slot >= VehicleSlot ? 2.0f : 1.45f;
    const float width = static_cast<float>(perRow) * wide;
    const float height = static_cast<float>(rows) * tall;
    AddCamera(stage, width, height);
    for (std::size_t i = 0; i < elements.size() * looks.size(); ++i)
    {
        // The middle of the cell, in a row centred on 0: with 6 cells of 1.45 the first lies at
        // 0.725 - 4.35 = -3.625. Rows go down from the top, with the feet 0.2 above the lower edge
        // of their cell.
        const float x = (static_cast<float>(i % perRow) + 0.5f) * wide - width / 2;
        const float y = height / 2 - static_cast<float>(i / perRow + 1) * tall + 0.2f;
        if (i % perRow == 0)
            AddGround(stage, y, width);
        // All looks of one character follow each other before the next character begins.
        AddFigure({x, y, 0}, elements[i / looks.size()], looks[i % looks.size()]);
    }
}

void CharacterShow::AddFigure(Vec3 feet, Core::Element element, const Look& look)
{
    Object& runner = Runner::RunnerTemplate()->Place(Owner());
    auto& view = *runner.Get<Runner::RunnerView>();
    // The runner's position is half a body above its feet.
    runner.SetLocalPosition(feet + Vec3{0, view.Body.HalfHeight, 0});
    view.Body.Shadow->SetActive(false);
    if (AutoTest::HasWord(_command, "slime"))
        view.Body.RigOf = nullptr;
    if (!AutoTest::HasWord(_command, "course"))
        view.SetRigYaw(FacingTheViewer);
    view.SetElement(element, Services::ElementThemes::Shared().Get(element));
    std::vector<std::string> worn(VehicleSlot);
    worn[0] = AutoTest::WordAfter(_command, "hat");
    // An item of slot 0 takes the place of the hat named in the line. Vehicles and flyers have no
    // room in this list and are shown by their own previews.
    if (_slot >= 0 && _slot < VehicleSlot)
        worn[static_cast<std::size_t>(_slot)] = look.Item;
    view.SetCosmetics(worn, {});
    // A flyer's preview is begun once here and only ticked in Frame, while a vehicle's is set
    // entirely there.
    if (_slot == FlyerSlot)
        view.Flyer().BeginPreview(look.Item);
    _figures.push_back({&view, look});
}

void CharacterShow::Frame()
{
    // The times are those chosen at the start and don't run on. A figure without a rig is left as
    // it is.
    for (const Figure& figure : _figures)
    {
        const Look& look = figure.Is;
        if (_slot == VehicleSlot)
            figure.View->Ride().Preview(look.Item, look.Time, 0);
        else if (_slot == FlyerSlot)
            figure.View->Flyer().TickPreview(1);
        else if (CastRig* rig = figure.View->Rig())
            rig->PreviewPose(look.Clip, look.Time, FaceOf(look.Clip));
    }
}
}
