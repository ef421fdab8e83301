#pragma once

#include <memory>
#include <string>

#include "Engine/Render/Light.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::Items
{
class AbilityFxView;
class LightningFx;
}

namespace Tornik::UI
{
struct MenuContext;
class CharactersSheet;

// The character shows what its two skills do to others, with a race's own effects, sounds and times.
class SkillShow
{
public:
    static constexpr float Facing = -24; // degrees, towards those it hits

    SkillShow(MenuContext& context, CharactersSheet& room, Ui::Element& sheet);

    using Ended = std::function<void(bool isWhole)>; // or something has cut it short

    bool Play(bool isSuper, Ended ended = {}); // false when it can't be shown now
    void Stop();
    [[nodiscard]] bool IsRunning() const { return _isRunning; }
    [[nodiscard]] std::string Effect(bool isSuper) const; // in words

private:
    [[nodiscard]] std::int32_t Targets(bool isSuper) const;
    [[nodiscard]] float Stun(bool isSuper) const; // seconds
    [[nodiscard]] bool FindEffects();
    void Cast();
    void Hit(std::int32_t target);
    void End(bool isCutShort);
    void Darken(bool on);

    MenuContext& _context;
    CharactersSheet& _room;
    Ui::Element& _sheet;
    Ref<Items::AbilityFxView> _effects;
    Ref<Items::LightningFx> _lightning;
    bool _isRunning = false;
    bool _isSuper = false;
    Ended _ended;
    Ui::Job _cast;
    Ui::Job _end;
    Ref<Light> _sun;
    float _daylight = 0; // the sun's own intensity, while it is dark
};
}
