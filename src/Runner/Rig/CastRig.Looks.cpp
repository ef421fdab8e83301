#include <algorithm>
#include <cmath>
#include <utility>

#include "Core/Meta/Cups/CupColors.h"
#include "Engine/Clock.h"
#include "Runner/Rig/CastRig.h"
#include "Runner/Rig/Costumes.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticTints.h"

namespace Tornik::Runner
{
using Core::ItemKind;

namespace
{
const PropertyId BaseColorId = "_BaseColor";
const PropertyId EmissionId = "_EmissionColor";
const PropertyId CosTintId = "_CosTint";
const PropertyId CosTintDarkId = "_CosTintDark";
const PropertyId CosOwnId = "_CosOwn";
const PropertyId SootId = "_Soot";
const PropertyId VertexColorId = "_VertexColorStrength";
const PropertyId RimColorId = "_RimColor";

constexpr std::string_view PiecePrefix = "Cos_";
constexpr Color NoTint = {1, 1, 1, 0};
constexpr Color NoDark = {0, 0, 0, 0};

constexpr float FlashFade = 0.1f; // seconds
constexpr float FlashStrength = 0.85f;

// What an item makes of a figure.
struct FormLook
{
    Color Tint;
    Color Rim;
    float OwnColors; // how much of them is left
    Vec3 Scale;
    float SpringGain;
};
constexpr FormLook Rock = {{0.66f, 0.62f, 0.57f, 1}, {1, 1, 1, 0.12f}, 0.12f, {1.05f, 0.97f, 1.05f}, 0.25f};
constexpr FormLook Ghost = {{0.91f, 0.94f, 1, 0.55f}, {0.85f, 0.95f, 1, 0.6f}, 0.15f, {1, 1.04f, 1}, 0.8f};
constexpr FormLook Plain = {Color::White(), {}, 1, {1, 1, 1}, 1};
// The figure stays as it is, but for its tail.
constexpr FormLook Carried = {Color::White(), {}, 1, {1, 1, 1}, 1.5f};
constexpr FormLook Inflated = {{0.62f, 0.86f, 1, 1}, {1, 1, 1, 0.7f}, 0.3f, {1.24f, 1.18f, 1.24f}, 1.5f};

const FormLook& LookOf(ItemKind form)
{
    return form == ItemKind::Rock      ? Rock
           : form == ItemKind::Ghost   ? Ghost
           : form == ItemKind::Balloon ? CastRig::BalloonAsProp ? Carried : Inflated
                                       : Plain;
}

// The spring with which it pops into another form.
constexpr float PopHz = 3.2f;
constexpr float PopDamping = 0.35f;
constexpr float PopPeak = 0.2f; // of its size
constexpr float PopOmega = 2 * Pi * PopHz;
constexpr float PopPeakFactor = 0.6355273f; // how far a kick of 1 / PopOmega goes

bool Differs(float a, float b)
{
    return std::abs(a - b) > std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 1e-37f);
}

template <typename T>
T At(const std::vector<T>& bySlot, std::size_t slot, T otherwise)
{
    return slot < bySlot.size() ? bySlot[slot] : otherwise;
}
}

// ---- What it wears

void CastRig::SetCosmetics(const std::vector<std::string>& idsBySlot, const std::vector<Color>& tintsBySlot)
{
    _worn = idsBySlot;
    _tints = tintsBySlot;
    _darks.clear();
    for (std::size_t slot = 0; slot < _worn.size(); ++slot)
        if (const auto variant = Core::Meta::CupColors::TrySplit(_worn[slot]))
        {
            const auto hue = Services::CosmeticTints::Hue(variant->Hue);
            _tints.resize(std::max(_tints.size(), slot + 1), NoTint);
            _darks.resize(std::max(_darks.size(), slot + 1), NoDark);
            _tints[slot] = hue.Main;
            _darks[slot] = hue.Dark;
            _worn[slot] = std::string(variant->Base);
        }
    MakePieces();
    ShowPieces();
    FindRenderers();
    PaintAll();
    _markTop = MeasureMark();
}

// Puts on what isn't there yet and drops what isn't worn any more.
void CastRig::MakePieces()
{
    std::erase_if(_pieces,
                  [this](const Piece& piece)
                  {
                      const bool isOff = !piece.IsOwn && std::find(_worn.begin(), _worn.end(), piece.Id) == _worn.end();
                      if (isOff && piece.Is)
                          piece.Is->Destroy();
                      return isOff;
                  });
    for (const CastSocket slot : {CastSocket::Hat, CastSocket::Glasses, CastSocket::Neck, CastSocket::Back})
    {
        const std::string id = At(_worn, static_cast<std::size_t>(slot), {});
        const TemplatePtr made = Costumes::Wearable(id);
        if (!made)
            continue;
        const bool isThere =
            std::any_of(_pieces.begin(), _pieces.end(), [&](const Piece& piece) { return piece.Id == id; });
        if (Object* socket = Socket(slot); socket && !isThere)
            _pieces.push_back({&made->Place(*socket), id, false});
    }
}

bool CastRig::WearsHat() const
{
    return !At(_worn, static_cast<std::size_t>(CastSocket::Hat), {}).empty() && !_isHatOff;
}

void CastRig::ShowPieces()
{
    const auto wears = [this](CastSocket slot) { return !At(_worn, static_cast<std::size_t>(slot), {}).empty(); };
    const std::string hat = At(_worn, static_cast<std::size_t>(CastSocket::Hat), {});
    const bool hasHat = WearsHat();
    const auto* row = hasHat ? Costumes::Row(hat) : nullptr;
    const bool hidesEars = row && std::find(row->Hides.begin(), row->Hides.end(), "Ears") != row->Hides.end();
    for (const auto& ear : _ears)
        if (Object* bone = ear.Get())
            bone->SetLocalScale(hidesEars ? 0.01f : 1);
    const std::string back = At(_worn, static_cast<std::size_t>(CastSocket::Back), {});
    _isBackWorn = !back.empty();
    _backPiece = nullptr;
    for (const Piece& piece : _pieces)
    {
        Object* object = piece.Is.Get();
        if (!object)
            continue;
        const bool isShown = piece.Id == "Goggles" ? !hasHat && !wears(CastSocket::Glasses)
                             : piece.Id == "Crest" ? !hasHat
                             : piece.Id == "Scarf" ? !wears(CastSocket::Neck)
                             : piece.Id == hat     ? hasHat
                                                   : std::find(_worn.begin(), _worn.end(), piece.Id) != _worn.end();
        if (object->IsActive() != isShown)
            object->SetActive(isShown);
        if (isShown && piece.Id == back)
            _backPiece = object;
    }
}

// ---- Colours

void CastRig::FindRenderers()
{
    std::vector<Painted> found;
    for (Renderer* renderer : Owner().GetAllBelow<Renderer>(Object::Which::All))
    {
        const auto known =
            std::find_if(_renderers.begin(), _renderers.end(), [&](const Painted& one) { return one.Is == renderer; });
        Painted painted = known != _renderers.end() ? *known
                                                    : Painted{.Is = renderer,
                                                              .Own = renderer->Properties.GetColor(CosOwnId),
                                                              .Materials = renderer->Materials,
                                                              .CastsShadows = renderer->CastsShadows};
        painted.IsFace = std::any_of(_build.Faces.begin(), _build.Faces.end(),
                                     [&](const auto& face)
                                     {
                                         for (const Object* above = &renderer->Owner(); above; above = above->Parent())
                                             if (face == above)
                                                 return true;
                                         return false;
                                     });
        const std::string& name = renderer->Owner().Name;
        const auto worn = name.starts_with(PiecePrefix)
                              ? std::find(_worn.begin(), _worn.end(), name.substr(PiecePrefix.size()))
                              : _worn.end();
        const auto slot = static_cast<std::size_t>(worn - _worn.begin());
        painted.Tint = worn == _worn.end() ? NoTint : At(_tints, slot, NoTint);
        painted.Dark = worn == _worn.end() ? NoDark : At(_darks, slot, NoDark);
        if (_castsNoShadows)
            renderer->CastsShadows = false;
        found.push_back(std::move(painted));
    }
    _renderers = std::move(found);
}

void CastRig::PaintAll()
{
    const FormLook& form = LookOf(_form);
    const bool isChanged = form.OwnColors < 1;
    const Color emission = {_emission.R + _flashShown, _emission.G + _flashShown, _emission.B + _flashShown,
                            _emission.A};
    for (const Painted& painted : _renderers)
    {
        Renderer* renderer = painted.Is.Get();
        if (!renderer)
            continue;
        // Only what differs from the material, so that most figures share what the graphics card is told.
        PropertyBlock& block = renderer->Properties;
        block.Clear();
        block.Set(BaseColorId, _tint * form.Tint);
        block.Set(EmissionId, emission);
        if (painted.Tint.A > 0)
        {
            block.Set(CosTintId, painted.Tint);
            block.Set(CosTintDarkId, painted.Dark);
            block.Set(CosOwnId, painted.Own);
        }
        if (const float soot = painted.IsFace ? _sootFace : _sootBody; soot > 0)
            block.Set(SootId, soot);
        if (isChanged)
        {
            block.Set(VertexColorId, form.OwnColors);
            block.Set(RimColorId, form.Rim);
        }
    }
}

void CastRig::SetTint(Color tint, Color emission)
{
    if (tint == _tint && emission == _emission)
        return;
    _tint = tint;
    _emission = emission;
    PaintAll();
}

void CastRig::SetSoot(float body, float face)
{
    if (!Differs(body, _sootBody) && !Differs(face, _sootFace))
        return;
    _sootBody = body;
    _sootFace = face;
    PaintAll();
}

void CastRig::Flash(float hold)
{
    _flashHold = std::max(hold, 0.0f);
    _flashStart = Clock::Frame().Game;
    StepFlash();
}

void CastRig::StepFlash()
{
    const auto since = static_cast<float>(Clock::Frame().Game - _flashStart);
    const float left = since < _flashHold ? 1 : Clamp01(1 - (since - _flashHold) / FlashFade);
    const float strength = FlashStrength * left * left;
    if (!Differs(strength, _flashShown))
        return;
    _flashShown = strength;
    PaintAll();
}

void CastRig::CastNoShadows()
{
    _castsNoShadows = true;
    for (const Painted& painted : _renderers)
        if (Renderer* renderer = painted.Is.Get())
            renderer->CastsShadows = false;
}

// ---- Forms

void CastRig::SetForm(ItemKind form, const MaterialPtr& ghostMaterial)
{
    if (form == _form)
        return;
    _form = form;
    const bool isGhost = form == ItemKind::Ghost && ghostMaterial;
    for (const Painted& painted : _renderers)
        if (Renderer* renderer = painted.Is.Get())
        {
            if (isGhost)
                renderer->SetMaterial(ghostMaterial);
            else
                renderer->Materials = painted.Materials;
            renderer->CastsShadows = !isGhost && painted.CastsShadows && !_castsNoShadows;
        }
    _popV += PopPeak * PopOmega / PopPeakFactor;
    PaintAll();
}

float CastRig::FormSpringGain() const
{
    return LookOf(_form).SpringGain;
}

// The exact course of a damped spring, whatever the frame's length.
void CastRig::StepForm()
{
    const bool isMoving = _popX != 0 || _popV != 0;
    if (_form == ItemKind::None && !isMoving)
    {
        if (std::exchange(_isFormScaled, false))
            Owner().SetLocalScale(1);
        return;
    }
    _isFormScaled = true;
    if (_viewDt > 0 && isMoving)
    {
        constexpr float decay = PopDamping * PopOmega;
        const float omega = PopOmega * std::sqrt(1 - PopDamping * PopDamping);
        const float c = std::cos(omega * _viewDt);
        const float s = std::sin(omega * _viewDt);
        const float e = std::exp(-decay * _viewDt);
        const float x = e * (c * _popX + s * (_popV + decay * _popX) / omega);
        _popV = e * (c * _popV - s * (PopOmega * PopOmega * _popX + decay * _popV) / omega);
        _popX = x;
        if (std::abs(_popX) < 1e-4f && std::abs(_popV) < 1e-3f)
            _popX = _popV = 0;
    }
    Owner().SetLocalScale(LookOf(_form).Scale * (1 + _popX));
}

// ---- The mark above the head

float CastRig::MeasureMark() const
{
    const Matrix toRig = Owner().WorldToLocal();
    float top = 0;
    for (const Painted& painted : _renderers)
    {
        const Renderer* renderer = painted.Is.Get();
        if (!renderer)
            continue;
        bool isSeen = true;
        for (const Object* above = &renderer->Owner(); above && above != &Owner(); above = above->Parent())
            isSeen = isSeen && above->IsActive() && !(_backPiece == above);
        const auto* skinned = dynamic_cast<const SkinnedRenderer*>(renderer);
        const auto* plain = dynamic_cast<const MeshRenderer*>(renderer);
        const Mesh* mesh = skinned ? skinned->Mesh.get() : plain ? plain->Mesh.get() : nullptr;
        if (!isSeen || !mesh)
            continue;
        top = std::max(top, (toRig * renderer->Owner().LocalToWorld()).Around(mesh->GetBounds()).Max.Y);
    }
    return top > 0 ? top : _build.Is.HeadTop;
}

float CastRig::MarkTop()
{
    if (_markTop < 0)
        _markTop = MeasureMark();
    return _markTop;
}

Vec3 CastRig::MarkWorld()
{
    return Owner().ToWorld({_markX, MarkTop(), 0});
}
}
