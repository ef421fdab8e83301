#include "Services/Diag/LiveQueue.h"

#include "Base/Format.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Services/Diag/FieldReport.h"

namespace Tornik::Services::Diag
{
void LiveQueue::Add(std::int64_t unixMs, std::string_view kind, std::string_view text)
{
    const std::lock_guard lock(_mutex);
    _events.push_back({unixMs, std::string(kind), std::string(text)});
    LetGo();
}

void LiveQueue::SetCapacity(std::size_t capacity)
{
    const std::lock_guard lock(_mutex);
    _capacity = capacity;
    LetGo();
}

void LiveQueue::LetGo()
{
    for (; _events.size() > _capacity; _events.pop_front())
        if (_lost++ == 0)
            _lostSince = _events.front().UnixMs;
}

void LiveQueue::Clear()
{
    const std::lock_guard lock(_mutex);
    _events.clear();
    _lost = 0;
}

std::size_t LiveQueue::Count() const
{
    const std::lock_guard lock(_mutex);
    return _events.size();
}

std::string LiveQueue::ToJson(const Event& event)
{
    return Format("[{0},\"{1}\",", event.UnixMs, event.Kind) + FieldReport::Quote(event.Text, MostText) + "]";
}

std::string LiveQueue::TakeBatch(const LiveSource& source, std::int32_t number)
{
    const std::lock_guard lock(_mutex);
    if (_lost > 0)
        _events.push_front({_lostSince, std::string(Lost), std::to_string(_lost) + " olay (halka doldu)"});
    _lost = 0;
    if (_events.empty())
        return {};
    Core::Meta::MiniJson::Body batch;
    batch.Add("k", Format("l{0:D13}_{1}", _events.front().UnixMs, number))
        .AddRaw("s", FieldReport::Quote(source.Session, 40))
        .AddRaw("b", FieldReport::Quote(source.Build, 40))
        .AddRaw("d", FieldReport::Quote(source.Device, 64));
    const std::size_t head = batch.Members().size();
    std::string events;
    for (std::size_t count = 0; count < MostEvents && !_events.empty(); ++count)
    {
        const std::string event = ToJson(_events.front());
        constexpr std::size_t around = 10; // the batch's own signs
        if (count > 0 && head + events.size() + event.size() + around > MostBytes)
            break;
        events += (count > 0 ? "," : "") + event;
        _events.pop_front();
    }
    return batch.AddRaw("e", "[" + events + "]");
}
}
