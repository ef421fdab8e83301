#pragma once

#include "Kit/Painted/Glyph.h"

namespace Tornik::UI
{
// Whom an item or ability reaches: everyone, or the one ahead or behind.
class ScopeGlyph final : public Glyph
{
public:
    explicit ScopeGlyph(int count) : _count(count) {} // 1, or 3 for everyone

    [[nodiscard]] bool Back() const { return _isBack; }
    void SetBack(bool isBack) { Change(_isBack, isBack); }

private:
    void Draw(Ui::Painter& painter, const Rect& area) override;
    static void Person(Ui::Painter& painter, float x, float middle, float height);

    int _count;
    bool _isBack = false;
};

// An item box, or only its faint outline.
class BoxGlyph final : public Glyph
{
public:
    [[nodiscard]] bool Outline() const { return _isOutline; }
    void SetOutline(bool isOutline) { Change(_isOutline, isOutline); }

private:
    void Draw(Ui::Painter& painter, const Rect& area) override;

    bool _isOutline = false;
};
}
