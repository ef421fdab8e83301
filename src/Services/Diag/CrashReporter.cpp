/*
 * Gathers breadcrumbs and tags in memory and adds them to each captured event, which goes to a
 * pending file. Start must come first: until then what is recorded is dropped. All calls share one
 * client, whose switch and event count are atomic while its mutex guards the rest. Capturing
 * empties nothing, so later events carry the same tags and crumbs again.
 */
#include "Services/Diag/CrashReporter.h"

#include <atomic>
#include <deque>
#include <map>
#include <mutex>
#include <string>

#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Services/BuildStamp.h"
#include "Services/Diag/FieldReports.h"
#include "Services/Diag/PendingFile.h"
#include "Services/Version.h"

namespace Tornik::Services::Diag
{
namespace
{
using Core::Meta::MiniJson::Body;

constexpr std::size_t MostCrumbs = 100;
constexpr std::int64_t MostBytes = 1 << 20;

struct Client
{
    std::atomic<bool> IsOn = false;
    std::atomic<int> Events = 0;
    std::mutex Mutex; // of what follows
    std::deque<std::string> Crumbs;
    std::map<std::string, std::string, std::less<>> Tags;
    PendingFile File{"crash-events.jsonl"};
};

// Never taken down: other threads may fail until the very end.
Client& TheClient()
{
    static auto& client = *new Client;
    return client;
}
}

void CrashReporter::Start()
{
    TheClient().IsOn = true;
}
bool CrashReporter::IsOn()
{
    return TheClient().IsOn;
}

void CrashReporter::Breadcrumb(std::string_view kind, std::string_view text)
{
    if (!IsOn())
        return;
    Client& client = TheClient();
    // Made into finished JSON before the lock is taken, so other threads don't wait for the
    // redaction. Capture joins these texts as they are.
    const std::string crumb = Body()
                                  .Add("type", "default")
                                  .Add("category", kind)
                                  .Add("level", "info")
                                  .Add("message", FieldReports::Redact(text));
    const std::lock_guard lock(client.Mutex);
    client.Crumbs.push_back(crumb);
    if (client.Crumbs.size() > MostCrumbs)
        client.Crumbs.pop_front();
}

void CrashReporter::Tag(std::string_view key, std::string_view value)
{
    if (!IsOn() || value.empty())
        return;
    const std::lock_guard lock(TheClient().Mutex);
    TheClient().Tags.insert_or_assign(std::string(key), std::string(value));
}

void CrashReporter::Capture(std::string_view kind, std::string_view message, std::string_view stack)
{
    Client& client = TheClient();
    // The count rises only while reporting is on. Events 1 to 25 pass and later ones are dropped;
    // as the count is atomic, two threads can't both take the last place. An event whose writing
    // fails has used up its place too.
    if (!IsOn() || ++client.Events > MostEvents)
        return;
    const std::string stamp = BuildStamp{}.Stamp;
    Body event;
    event.Add("release", "moxtide@" + std::string(Version::Text) + "+" + stamp)
        .Add("dist", stamp)
        .Add("kind", kind)
        .Add("message", FieldReports::Redact(message))
        .AddIfAny("stack", FieldReports::Redact(stack));
    // Held until the file is written, so tags and crumbs stay the same throughout and events are
    // added one at a time.
    const std::lock_guard lock(client.Mutex);
    Body tags;
    for (const auto& [key, value] : client.Tags)
        tags.Add(key, value);
    std::string crumbs;
    // The comma goes before every crumb but the first; without crumbs the list is [].
    for (const std::string& crumb : client.Crumbs)
        crumbs += (crumbs.empty() ? "" : ",") + crumb;
    event.Add("tags", tags).AddRaw("breadcrumbs", "[" + crumbs + "]");
    try
    {
        client.File.Add(Dates::NowMs() / 1000, event, MostBytes);
    }
    catch (const FileError&)
    {
        // There is no better place to complain.
    }
}
}
