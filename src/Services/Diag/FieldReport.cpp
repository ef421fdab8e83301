/*
 * Writes a report as one JSON object with short keys, each text cut to a limit of its own. Most
 * fields stand even when they are empty; message, stack, stall time, exit and crumbs appear only
 * when there is something to tell.
 */
#include "Services/Diag/FieldReport.h"

#include "Base/Format.h"
#include "Base/Json.h"
#include "Base/Text.h"
#include "Core/Meta/Save/JsonBody.h"

namespace Tornik::Services::Diag
{
std::string FieldReport::Quote(std::string_view text, std::int32_t most)
{
    // The cut comes before the quoting, so the limit counts the text itself and can't split an
    // escape. Escapes may make the result longer than the limit.
    return Json::Quote(Text::Replace(Text::Cut16(text, most), "\r", ""));
}

std::string FieldReport::ToJson() const
{
    Core::Meta::MiniJson::Body json;
    const auto text = [&](std::string_view key, std::string_view value, std::int32_t most)
    { json.AddRaw(key, Quote(value, most)); };
    const auto textIfAny = [&](std::string_view key, std::string_view value, std::int32_t most)
    {
        if (!value.empty())
            text(key, value, most);
    };
    json.Add("v", Version);
    text("kind", Kind, 8);
    text("build", Build, 40);
    text("model", Model, 64);
    text("os", Os, 120);
    text("gpu", Gpu, 160);
    json.Add("ram", RamMb)
        .Add("t", UnixSeconds)
        .AddRaw("sec", FormatNumber(SessionSeconds, "0.0"))
        .AddRaw("sceneSec", FormatNumber(SceneSeconds, "0.0"));
    text("scene", Context.Scene, 24);
    text("ctx", Context.Context, 16);
    text("net", Context.Net, 16);
    json.Add("loading", Context.IsLoading).Add("el", Context.Element);
    text("veh", Context.Vehicle, 40);
    text("look", Context.Look, 240);
    text("tier", Context.Tier, 16);
    json.AddRaw("rs", FormatNumber(Context.RenderScale, "0.###"))
        .Add("therm", Context.ThermalStep)
        .Add("fps", Context.TargetRate);
    textIfAny("msg", Message, 500);
    textIfAny("stack", Stack, 4000);
    if (StallMs > 0)
        json.Add("ms", StallMs);
    // In other kinds Ended holds only its defaults, which would read like a real exit with status
    // 0.
    if (Kind == Exit)
    {
        text("reason", Ended.Reason, 24);
        text("desc", Ended.Description, 500);
        json.Add("status", Ended.Status)
            .Add("imp", Ended.Importance)
            .Add("at", Ended.AtMs)
            .Add("pss", Ended.PssKb)
            .Add("rss", Ended.RssKb);
        textIfAny("trace", Ended.Trace, MaxTrace);
    }
    if (!Crumbs.empty())
    {
        std::string list;
        // Starts so that the newest 40 remain: of 55 crumbs it skips 15, of 10 none. The min keeps
        // the unsigned subtraction from wrapping when there are fewer than 40.
        for (std::size_t i = Crumbs.size() - std::min(Crumbs.size(), MaxCrumbs); i < Crumbs.size(); ++i)
            list += (list.empty() ? "" : ",") + Quote(Crumbs[i], 216);
        json.AddRaw("crumbs", "[" + list + "]");
    }
    return json;
}
}
