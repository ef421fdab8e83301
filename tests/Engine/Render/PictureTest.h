#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Engine/Application.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Scene/Scene.h"

namespace Tornik::Tests
{
constexpr Color32 Red{255, 0, 0, 255}, Green{0, 255, 0, 255}, Blue{0, 0, 255, 255}, Black{0, 0, 0, 255};

// What a person would call the same colour.
inline testing::Matcher<Color32> IsNear(Color32 color)
{
    return testing::Truly([color](Color32 c)
                          { return std::abs(c.R - color.R) + std::abs(c.G - color.G) + std::abs(c.B - color.B) < 12; });
}
inline int Brightness(Color32 c)
{
    return c.R + c.G + c.B;
}

// A camera at the origin looks along z at a picture 10 m wide and high, in which one metre is ten pixels.
class PictureTest : public testing::Test
{
protected:
    PictureTest()
    {
        Rendering::SetQualityLevel(Rendering::QualityLevels - 1);
        Rendering::Settings().IsSmooth = false;
        Here().Environment.HasFog = false;
        Eye = &Here().Add("Camera").Add<Camera>();
        Eye->IsMain = true;
        Eye->IsOrthographic = true;
        Eye->ClearsTo = Camera::Clear::Color;
    }

    static Scene& Here() { return Scenes::Current(); }
    MeshRenderer& Add(MeshData shape, const char* shader, Vec3 at, Color32 color = {255, 255, 255, 255})
    {
        shape.Colors.assign(shape.Positions.size(), color);
        Object& object = Here().Add("Thing");
        object.SetLocalPosition(at);
        return object.Add<MeshRenderer>(std::make_shared<Mesh>("Thing", std::move(shape)),
                                        std::make_shared<Material>("Thing", shader));
    }
    // The colour at a place of the picture, in metres from its middle.
    Color32 At(float x, float y)
    {
        if (!_isDrawn)
            _picture = Draw();
        _isDrawn = true;
        return _picture.At(static_cast<int>(50 + x * 10), static_cast<int>(50 - y * 10));
    }
    Picture Draw()
    {
        Frame();
        return TheApplication.Capture();
    }
    void Frame()
    {
        _isDrawn = false;
        TheApplication.RunFrame();
    }

    Application TheApplication{{.Width = 100, .Height = 100, .OffScreen = true}};
    Camera* Eye = nullptr;

private:
    Picture _picture;
    bool _isDrawn = false;
};
}
