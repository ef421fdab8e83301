/*
 * Lists the scenes that can be asked for by words, each with a Build that fills an empty scene
 * from the line. Most add one object with one component that does the showing; the results go
 * through ResultsShow and the game's own scene builder instead.
 */
#include "Trials/Shows/Shows.h"

#include "Base/Numbers.h"
#include "Engine/Scene/Scene.h"
#include "Services/AutoTest.h"
#include "Trials/Shows/CharacterShow.h"
#include "Trials/Shows/HitShow.h"
#include "Trials/Shows/KitShow.h"
#include "Trials/Shows/LandShow.h"
#include "Trials/Shows/ResultsShow.h"
#include "UI/Results/ResultsScene.h"

namespace Tornik::UI
{
CommandList ShowCommands()
{
    // Cuts the number after the word down to a whole one, for the shows that take a page or a
    // world.
    const auto number = [](const std::string& line, std::string_view word)
    { return TruncateToInt(AutoTest::NumberAfter(line, word)); };
    return {
        {.Words = "kit PAGE",
         .Does = "all parts of the kit in all states, on the pages 1 to 4",
         .Build =
             [number](Scene& scene, const std::string& line)
         {
             scene.Add("Kit").Add<KitShow>(number(line, "kit"));
             return true;
         }},
        {.Words = "land WORLD",
         .Does = "the land behind a world's map, for a picture of 4020 by 977",
         .Build =
             [number](Scene& scene, const std::string& line)
         {
             scene.Add("Land").Add<LandShow>(number(line, "land"));
             return true;
         }},
        {.Words = "results [KIND PLACE RUNNERS WORLD table|card|clan|double]",
         .Does = "the results of a race that nobody ran",
         .Build =
             [](Scene& scene, const std::string& line)
         {
             // Has to come before the scene is built, since it makes up the race that the results
             // tell of. Its answer isn't needed: the line has already been matched to this
             // command. Words such as "table" are left to ResultsShow::Open, which needs the
             // screen.
             ResultsShow::Prepare(line);
             BuildResultsScene(scene);
             return true;
         }},
        {.Words = "characters [as NAME clip CLIP slime slot SLOT page PAGE in TINT hat HAT]",
         .Does = "the characters, each in twelve poses",
         .Build =
             [](Scene& scene, const std::string& line)
         {
             // The whole line goes along, not a number from it, because this show has several
             // words of its own.
             scene.Add("Characters").Add<CharacterShow>(line);
             return true;
         }},
        {.Words = "hits [PAGE as NAME after SECONDS classic]",
         .Does = "what hits, abilities and items do to a character, side by side",
         .Build =
             [](Scene& scene, const std::string& line)
         {
             scene.Add("Hits").Add<HitShow>(line);
             return true;
         }},
    };
}
}
