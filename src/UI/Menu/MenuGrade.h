#pragma once

namespace Tornik
{
class Object;
}

// Darkens the edges of the menu's picture, where paper lies on it.
namespace Tornik::UI::MenuGrade
{
void Attach(Object* camera); // once for each camera; the one attached last is switched
void SetActive(bool active);
}
