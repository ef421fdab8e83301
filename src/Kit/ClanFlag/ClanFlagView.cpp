#include "Kit/ClanFlag/ClanFlagView.h"

#include <algorithm>
#include <string>

#include "Engine/Clock.h"
#include "Engine/Ui/Image.h"
#include "Engine/Ui/PaintPicture.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
using Core::Clan::ClanFlag;
namespace Table = Core::Clan::ClanFlagTable;

namespace
{
constexpr std::int64_t WaveMs = 16;
constexpr ClanFlagMesh::Pose Still{.Time = 2.3f, .Amplitude = 0.32f};
constexpr float WaveAmplitude = 0.55f;

constexpr std::size_t ColorNamed(std::string_view name)
{
    std::size_t i = 0;
    while (Table::Colors[i].Name != name)
        ++i;
    return i;
}

// The pictures are drawings; a mesh needs them as pixels.
void PrepareAtlas()
{
    static const bool isDone = []
    {
        constexpr const char* File = "ui/flags.svg";
        const auto drawing = Ui::Image::Find(File);
        if (drawing)
            Ui::Image::Register(
                Ui::Image::FromPicture("clan-flags", Ui::PaintPicture(2048, 1024,
                                                                      [&](Ui::Painter& painter) {
                                                                          drawing->PaintOn(painter, {2048, 1024});
                                                                      })));
        return true;
    }();
    (void)isDone;
}
}

ClanFlagView::ClanFlagView(bool wave) : Element("clan-flag"), _mayWave(wave)
{
    SetPickable(false);
    _colors.fill(Color::Clear());
    OnMesh([this](Ui::Mesh& mesh) { Build(mesh); });
    On(Ui::EventKind::StyleResolved, [this](Ui::UiEvent&) { ReadStyle(); });
    for (const auto kind : {Ui::EventKind::Attached, Ui::EventKind::Detached})
        On(kind, [this](Ui::UiEvent&) { Follow(); });
    _waving = Every(WaveMs, [this] { Repaint(); });
    _waving.Pause();
}

void ClanFlagView::SetCode(std::string_view code)
{
    constexpr ClanFlag None{.Shape = -1}; // in no range
    SetFlag(ClanFlag::TryDecode(code).value_or(None));
}

void ClanFlagView::SetFlag(const ClanFlag& flag)
{
    _flag = flag;
    _isValid = flag.InRange();
    _phase = _isValid ? static_cast<float>(flag.Pattern * 3 + flag.Shape * 7 + flag.Emblem) * 0.37f : 0;
    ReadAtlas();
    Follow();
    Repaint();
}

void ClanFlagView::SetWave(bool wave)
{
    _mayWave = wave;
    Follow();
    Repaint();
}

void ClanFlagView::SetGlyph(int emblem)
{
    _glyph = emblem;
    ReadAtlas();
    Follow();
    Repaint();
}

bool ClanFlagView::Animating() const
{
    return _mayWave && Panel() && _glyph < 0 && _isValid && !Services::MotionSettings::Reduced();
}

void ClanFlagView::Follow()
{
    Animating() ? _waving.Resume() : _waving.Pause();
}

ClanFlagPalette ClanFlagView::Palette() const
{
    constexpr std::size_t Cream = ColorNamed("cream");
    constexpr std::size_t Navy = ColorNamed("navy");
    const auto color = [&](std::int32_t index) { return _colors[static_cast<std::size_t>(index)]; };
    const bool standsOut = ClanFlag::ContrastOk(_flag.EmblemColor, static_cast<std::int32_t>(Cream));
    return {.Ground = color(_flag.Ground),
            .Pattern = color(_flag.PatternColor),
            .Emblem = color(_flag.EmblemColor),
            .Frame = _colors[standsOut ? Cream : Navy],
            .Edge = _edge,
            .Corner = _corner,
            .Season = _season,
            .Pole = _pole,
            .Top = _top};
}

// Its pictures take a while, so nobody waits for them before there is a flag to show.
void ClanFlagView::ReadAtlas()
{
    if (!_isValid && _glyph < 0)
        return;
    PrepareAtlas();
    if (auto atlas = CustomImage("--flag-atlas"))
        _atlas = std::move(atlas);
}

void ClanFlagView::ReadStyle()
{
    const auto read = [this](std::string_view name, Color& color)
    { color = CustomColor("--flag-" + std::string(name)).value_or(color); };
    ReadAtlas();
    for (std::size_t i = 0; i < _colors.size(); ++i)
        read(Table::Colors[i].Name, _colors[i]);
    read("pole", _pole);
    read("top", _top);
    read("edge", _edge);
    read("corner", _corner);
    read("season", _season);
    read("glyph", _glyphColor);
    Repaint();
}

void ClanFlagView::Build(Ui::Mesh& mesh) const
{
    mesh.Vertices.clear();
    mesh.Indices.clear();
    if (!_atlas)
        return;
    mesh.Picture = _atlas;
    if (_glyph >= 0)
        return ClanFlagMesh::BuildGlyph(mesh, _glyph, _glyphColor, ContentRect());
    if (!_isValid)
        return;
    ClanFlagMesh::Pose pose = Still;
    if (Animating())
        pose = {.Time = static_cast<float>(Clock::Frame().Real), .Amplitude = WaveAmplitude};
    pose.Phase = _phase;
    ClanFlagMesh::Build(mesh, _flag, Palette(), ContentRect(), pose);
}

void AddClanFlag(Ui::Element& in, std::string_view code, std::string_view classes, bool wave)
{
    auto* const flag = in.Add<ClanFlagView>(wave);
    flag->SetCode(code);
    flag->AddClass(classes);
}
}
