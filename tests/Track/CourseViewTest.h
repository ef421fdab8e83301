/*
 * Builds courses in a live scene for the tests and offers ways to inspect the result. A test that
 * wants a certain biome applies it to View first, then calls Build, which keeps the profile in
 * Course, binds Query to it and has View make the track. Tick sets the race time by hand, while
 * Frames runs the application's own loop, after which the objects of an earlier build are gone.
 * The lookups read the current scene and the main mesh, so they show what the last build left
 * there.
 */
#pragma once

#include <gtest/gtest.h>

#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Application.h"
#include "Engine/Scene/Scene.h"
#include "Track/Course/TrackView.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::Track
{
using Core::SegmentSpec;

// A course with its props, on the real main loop; nothing is drawn.
class CourseViewTest : public testing::Test
{
protected:
    void Build(Core::TrackProfile course)
    {
        Course = std::make_shared<const Core::TrackProfile>(std::move(course));
        // Made anew for each course, as the old query still belongs to the profile before.
        Query.emplace(Course);
        View.Build(*Course);
    }
    void Build(std::vector<SegmentSpec> segments) { Build(Core::TrackProfile::Build(segments)); }
    // By day.
    void BuildLevel(Core::LevelRef level)
    {
        View.ApplyBiome(WorldLook(level.WorldIndex));
        Build(StoryCatalog::OfTheGame().Get(level)->Track()->BuildProfile());
        Frames(1); // the one before goes
    }
    template <typename Check>
    void ForEveryLevel(Check&& check)
    {
        for (const auto& world : StoryCatalog::OfTheGame().Worlds())
            for (const auto& level : world->Levels())
            {
                SCOPED_TRACE(level->Title());
                View.ApplyBiome(level->Biome() ? level->Biome() : world->Biome());
                Build(level->Track()->BuildProfile());
                check();
                // Comes after the check, so this level's objects are cleared before the next level
                // is built.
                Frames(1);
            }
    }
    static const BiomeProfilePtr& WorldLook(int world)
    {
        return StoryCatalog::OfTheGame().Worlds()[static_cast<std::size_t>(world)]->Biome();
    }
    [[nodiscard]] std::vector<Object*> ForkSigns() const
    {
        std::vector<Object*> signs;
        for (int i = 0; i < View.Owner().ChildCount(); ++i)
            if (Object& part = View.Owner().Child(i); part.Name.starts_with("ForkSign_"))
                signs.push_back(&part);
        return signs;
    }
    void Tick(std::int32_t tick, const Core::RunnerState* player = nullptr)
    {
        View.SetRaceTick(tick);
        View.SetRouteState(*Query, player, tick);
    }
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            _application.RunFrame();
    }
    [[nodiscard]] Object* Find(const std::string& name) const { return Scenes::Current().Find(name); }
    [[nodiscard]] const MeshData& Track() const { return View.Owner().Get<MeshRenderer>()->Mesh->Data(); }
    // The highest point of the main mesh within half a metre of a place.
    [[nodiscard]] float TopAt(float x) const
    {
        // Stays at -100 if no vertex is in range. Only vertices count, so a long face that merely
        // passes over x goes unnoticed.
        float top = -100;
        for (const Vec3 p : Track().Positions)
            if (std::abs(p.X - x) <= 0.5f)
                top = std::max(top, p.Y);
        return top;
    }
    int CountObjects()
    {
        int count = 0;
        for (int i = 0; i < Scenes::Current().RootCount(); ++i)
            Scenes::Current().Root(i).Walk(Object::Which::All, [&](Object&) { return ++count > 0; });
        return count;
    }

private:
    // Must stay above View: members are constructed in the order of their declaration, and View's
    // initializer already adds to the current scene.
    Application _application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};

protected:
    TrackView& View = TrackView::AddTo(Scenes::Current());
    TrackPropsView& Props = *View.Props;
    std::shared_ptr<const Core::TrackProfile> Course;
    std::optional<Core::TrackQuery> Query;
};
}
