#include "Base/Log.h"
#include "Engine/Application.h"
#include "Engine/Math/Noise.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Clock.h"

using namespace Tornik;
namespace {
struct Edges : IRenderPass {
    Material Ink{"Ink","EdgeOutline"};
    bool Wants(const Camera&) override { return true; }
    void Draw(const PassContext& c) override { c.DrawFullScreen(Ink); }
};
void Build(Scene& s){
  auto toon=Material::Find("Toon");
  auto mesh=[&](MeshData d, Color c){ Shapes::Paint(d,c); return std::make_shared<Mesh>("m",std::move(d)); };
  auto& sun=s.Add("Sun"); sun.SetLocalRotation(Quaternion::Euler(44,-38,0)); sun.Add<Light>(Light::Kind::Sun, Color::FromHex(0xFFF4DC),1.15f);
  auto& cam=s.Add("Camera"); cam.SetLocal({3.2f,1.9f+1.2f,-11},Quaternion::Euler(6,0,0)); auto& c=cam.Add<Camera>(); c.IsMain=true; c.FieldOfView=50;
  auto box=[&](Vec3 at, Vec3 size, Color col, float bevel=0){ auto& o=s.Add("Box"); o.SetLocalPosition(at); o.Add<MeshRenderer>(mesh(Shapes::Box(size,bevel),col),toon); return &o;};
  box({20,-0.5f,0},{80,1,6},Color::FromHex(0xFFE094));
  box({20,-2.5f,0},{80,3,5.8f},Color::FromHex(0xC48A5A));
  box({20,-3,40},{300,2,74},Color::FromHex(0x8FCB6B));
  box({6,0.6f,0},{0.8f,1.2f,2},Color::FromHex(0xC8553D),0.06f);
  box({-2,1.4f,0},{1,1,1},Color::FromHex(0xFFB020),0.08f);
  auto& r=s.Add("Ball"); r.SetLocalPosition({2,0.6f,0}); r.Add<MeshRenderer>(mesh(Shapes::Sphere({1.2f,1.2f,1.2f}),Color::FromHex(0x59B8FF)),toon);
  r.Get<MeshRenderer>()->Properties.Set("_OutlineWidth",0.05f); r.Get<MeshRenderer>()->Properties.Set("_RimColor",Color::White().WithAlpha(0.42f)); r.Get<MeshRenderer>()->Properties.Set("_Gloss",0.35f);
  for(int i=0;i<14;i++){ auto& t=s.Add("Tree"); t.SetLocalPosition({i*6.f-25,-2, 9+6*Noise(i*0.7f,3)}); t.Add<MeshRenderer>(mesh(Shapes::Cylinder(0.3f,0.2f,3,8),Color::FromHex(0x8A5A3C)),toon); auto& k=t.AddChild("K"); k.SetLocalPosition({0,3,0}); k.Add<MeshRenderer>(mesh(Shapes::Cylinder(1.5f,0,3.6f,8),Color::FromHex(0x3F9A5B)),toon);}
  s.Environment.FogStart=22+11; s.Environment.FogEnd=115+11;
}
}
int main()
{
    try
    {
        Tornik::Application application({.OffScreen=true});
        static Edges e; Rendering::AddPass(e);
        Scenes::Define("Show",Build); Scenes::Load("Show").reset();
        application.RunFrame(); application.RunFrame();
        double t=Clock::RealNow(); (void)t;
        application.Capture().SavePng("/tmp/a.png");
        auto s=Rendering::LastFrame(); printf("renderers %d draws %d tris %d mats %d\n",s.Renderers,s.Draws,s.Triangles,s.Materials);
    }
    catch (const std::exception& error)
    {
        Tornik::Log::Error(error.what());
        return 1;
    }
    return 0;
}
