#pragma once

#include <functional>
#include <string>

#include "Engine/Render/Camera.h"

namespace Tornik::Runner
{
class MenuMascot;

// A place far below the world where a character stands for its picture. It has a layer of its own, so that its camera
// sees nobody else, wherever they stand.
class Studio
{
public:
    // `onGone` runs when the scene takes the studio with it, and its pictures should go too.
    Studio(const std::string& name, const std::string& mascot, Vec3 origin, const MenuMascot& like,
           std::function<void()> onGone);
    ~Studio();
    Studio(const Studio&) = delete;
    Studio& operator=(const Studio&) = delete;

    [[nodiscard]] Object* Root() const { return _root.Get(); } // inactive but for pictures; none once the scene is gone
    [[nodiscard]] MenuMascot& Mascot() const { return *_mascot; }
    [[nodiscard]] Tornik::Camera& Eye() const { return *_eye; }
    void ClaimLayer(); // after the character got another figure or other clothes
    void Dispose();    // once is enough

private:
    class Keeper;

    Ref<Object> _root;
    Keeper* _keeper = nullptr;     // on the root
    MenuMascot* _mascot = nullptr; // both live as long as the root
    Tornik::Camera* _eye = nullptr;
    int _layer;
};
}
