#pragma once

#include <vector>

#include "Engine/Scene/Template.h"

namespace Tornik::Track
{
// One band of a city's course: it begins at a part of the course's length, 0..1, and ends where the next one begins.
struct StreetDistrict
{
    float From = 0;
    std::vector<TemplatePtr> Fronts = {};
    std::vector<TemplatePtr> Props = {};
    std::vector<TemplatePtr> Heroes = {};
    std::vector<TemplatePtr> Accents = {};
    float Gap = 0;          // chance that a module of the street stays empty
    bool TrueScale = false; // they keep their own size
    TemplatePtr Bar = {};   // obstacles of the band; none keeps the world's
    TemplatePtr SlidePass = {};
    bool OnWater = false;
    bool Park = false;
};
}
