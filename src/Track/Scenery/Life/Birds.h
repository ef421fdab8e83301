#pragma once

#include <array>

#include "Track/Scenery/Scenery.h"

// Small birds and butterflies: a body and two wings, which all of a kind share.
namespace Tornik::Track
{
class Bird
{
public:
    struct Plumage
    {
        Color32 Body;
        Color32 Tip; // of nose and wings
    };
    // So many of them, hidden.
    [[nodiscard]] static std::vector<Bird> Make(Scenery& s, const char* name, int count, Plumage plumage, float scale);

    void Show(bool isShown) const { _body->SetActive(isShown); }
    [[nodiscard]] bool IsShown() const { return _body->IsActive(); }
    void Pose(Vec3 position, Quaternion rotation, float wings) const; // degrees above level

private:
    Bird(Object& body, Object& left, Object& right) : _body(&body), _left(&left), _right(&right) {}

    Object* _body;
    Object* _left;
    Object* _right;
};

// Seven birds in a V that cross the view now and then.
class Flock final : public Component
{
public:
    explicit Flock(Scenery& s);
    void Frame() override;
    void Restart(); // at once

private:
    void Begin(float cameraX);
    void Show(bool isShown);

    Scenery& _s;
    std::vector<Bird> _birds;
    Vec3 _middle;
    float _way = 1; // along the course, or against it
    float _now = 0; // seconds
    float _next = 0;
    bool _isCalled = false; // to begin in the picture
};

// They flutter beside the course, wherever the camera is.
class Butterflies final : public Component
{
public:
    explicit Butterflies(Scenery& s);
    void Frame() override;

private:
    struct Flight
    {
        Vec3 Position;
        Vec3 Velocity;
    };
    void Step(std::size_t number, float cameraX, float seconds);

    Scenery& _s;
    std::vector<Bird> _flies;
    std::vector<Flight> _flights;
    float _now = 0;
};
}
