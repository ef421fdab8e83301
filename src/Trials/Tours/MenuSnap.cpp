#include "Trials/Tours/MenuSnap.h"

#include <algorithm>
#include <iterator>

#include "Base/Format.h"
#include "Base/Text.h"
#include "Engine/Render/Camera.h"
#include "Runner/Menu/LobbyStage.h"
#include "Runner/Menu/MenuMascot.h"
#include "Trials/Audit/FitMeasures.h"
#include "UI/Home/HomeSets.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Lobby/StartLine.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
namespace
{
constexpr const char* Arrow = " > ";
constexpr const char* LobbyName = "lobby";

bool IsDrawn(const Ui::Element* element)
{
    const Ui::Element* above = element;
    while (above && FitMeasures::Visible(*above) && !above->HasClass("hidden"))
        above = above->Parent();
    return element && !above;
}

// What the hosts of sheets show, in the order in which it is drawn.
std::vector<std::string> DrawnSheets(Ui::Element& root)
{
    std::vector<std::string> names;
    for (const auto* const host : root.All<Ui::DocumentRoot>("sheet-host"))
        for (const auto& child : host->Hierarchy())
            if (!child->Name().empty() && IsDrawn(child.get()))
                names.push_back(child->Name());
    return names;
}

// But for what comes and goes by itself, or once it was seen.
void AddParts(const Ui::Element& element, std::set<std::string>& names)
{
    if (!FitMeasures::Visible(element) || element.HasClass("hidden") || element.HasClass("toast") ||
        FitMeasures::IsBadge(element))
        return;
    if (!element.Name().empty())
        names.insert(element.Name());
    for (const auto& child : element.Hierarchy())
        AddParts(*child, names);
}

std::string NamesIn(const std::set<std::string>& some, const std::set<std::string>& butNotIn)
{
    std::vector<std::string> names;
    std::ranges::set_difference(some, butNotIn, std::back_inserter(names));
    return Text::Join(names, ", ");
}

const Ui::Element* ElementOf(const IMenuLayer& layer)
{
    if (const auto* const sheet = dynamic_cast<const MenuSheet*>(&layer))
        return sheet->SheetElement();
    const auto* const lobby = dynamic_cast<const LobbyScreen*>(&layer);
    return lobby ? lobby->RootElement() : nullptr;
}

std::string TextOf(Vec3 place)
{
    return Format("({0:0.0}, {1:0.0}, {2:0.0})", place.X, place.Y, place.Z);
}
}

MenuSnap MenuSnap::Take(MenuContext& menu)
{
    Ui::Element& root = *menu.Root;
    const auto isDrawn = [&root](std::string_view name) { return IsDrawn(root.Find(name)); };
    MenuSnap snap;
    snap.Stack = menu.Nav.StackText();
    snap.Visible = Text::Join(DrawnSheets(root), Arrow);
    AddParts(root, snap.Parts);
    snap.Lobby = menu.InLobby();
    snap.Depth = menu.Nav.Depth();
    snap.Top = snap.Depth > 0 ? std::string(menu.Nav.Top()->Name()) : snap.Lobby ? LobbyName : "";
    snap.Header = isDrawn("menu__header");
    snap.Bottom = isDrawn("menu__bottom");
    snap.Rail = isDrawn("rail");
    if (const auto* const mascot = menu.Mascot.Get())
    {
        snap.MascotOn = mascot->Owner().IsActiveInScene();
        snap.Look = mascot->LookKey();
        snap.Spot = mascot->Spot();
    }
    snap.Indoors = menu.Sets && menu.Sets->IsIndoors();
    snap.StartLine = menu.Line && menu.Line->Stage() && menu.Line->Stage()->Owner().IsActiveInScene();
    if (const Object* const camera = menu.Camera.Get())
    {
        const auto* const eye = camera->Get<Tornik::Camera>();
        snap.CameraOn = eye && eye->IsEnabled() && camera->IsActiveInScene();
        snap.Camera = camera->Position();
        snap.CameraTurn = camera->Rotation();
    }
    return snap;
}

std::vector<std::string> MenuSnap::Changes(const MenuSnap& now) const
{
    constexpr float SpotMetres = 0.15f;
    constexpr float CameraMetres = 0.3f;
    constexpr float CameraDegrees = 2;
    std::vector<std::string> lines;
    const auto text = [&](const char* what, const std::string& was, const std::string& is)
    {
        if (was != is)
            lines.push_back(Format("{0}: \"{1}\" → \"{2}\"", what, was, is));
    };
    const auto flag = [&](const char* what, bool was, bool is)
    {
        if (was != is)
            lines.push_back(Format("{0}: {1} → {2}", what, was ? "acik" : "kapali", is ? "acik" : "kapali"));
    };
    text("yigin", Stack, now.Stack);
    text("gorunen sayfalar", Visible, now.Visible);
    if (Parts != now.Parts)
        lines.push_back(Format("parcalar: kayip {0} · yeni {1}", NamesIn(Parts, now.Parts), NamesIn(now.Parts, Parts)));
    flag("oda (lobi)", Lobby, now.Lobby);
    flag("ust serit", Header, now.Header);
    flag("alt dugmeler", Bottom, now.Bottom);
    flag("sol ray", Rail, now.Rail);
    flag("maskot gorunur", MascotOn, now.MascotOn);
    text("maskot karakteri", Look, now.Look);
    if (const float metres = Length(now.Spot - Spot); metres > SpotMetres)
        lines.push_back(Format("maskotun yeri: {0} → {1} ({2:0.0} m)", TextOf(Spot), TextOf(now.Spot), metres));
    flag("Karakter Odasi", Indoors, now.Indoors);
    flag("oda sahnesi", StartLine, now.StartLine);
    flag("kamera acik", CameraOn, now.CameraOn);
    const float metres = Length(now.Camera - Camera);
    const float degrees = Angle(CameraTurn, now.CameraTurn);
    if (metres > CameraMetres || degrees > CameraDegrees)
        lines.push_back(
            Format("kamera: {0} → {1} ({2:0.0} m, {3:0.0}°)", TextOf(Camera), TextOf(now.Camera), metres, degrees));
    return lines;
}

std::vector<std::string> LayerFaults(MenuContext& menu)
{
    std::vector<std::string> lines;
    const MenuSnap snap = MenuSnap::Take(menu);
    const auto drawn = DrawnSheets(*menu.Root);
    const std::string uppermost = drawn.empty() ? "" : drawn.back();
    if (!snap.Top.empty() && snap.Top != uppermost)
        lines.push_back(Format("KATMAN SIRASI  ustte cizilen \"{0}\", yiginin tepesi \"{1}\"", uppermost, snap.Top));

    std::vector<std::string> full;
    for (const IMenuLayer* const layer : menu.Nav.Layers())
        if (const auto* const element = ElementOf(*layer); layer->HidesChrome() && IsDrawn(element))
            full.push_back(element->Name());
    if (!full.empty() && (snap.Header || snap.Bottom || snap.Rail))
        lines.push_back(
            Format("UST USTE  tam ekran katman ({0}) acikken ana sayfa seridi gorunuyor", Text::Join(full, ", ")));
    if (full.size() > 1)
        lines.push_back(
            Format("UST USTE  ayni anda {0} tam ekran katman ciziliyor: {1}", full.size(), Text::Join(full, ", ")));
    return lines;
}
}
