#include "Services/Diag/LiveStream.h"

#include <pthread.h>

#include "Base/Crypto.h"
#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Base/Stopwatch.h"
#include "Engine/Net/Http.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Diag
{
namespace
{
constexpr auto Period = std::chrono::seconds(1);
constexpr double TimeoutSeconds = 5;

std::int32_t PostTo(const LiveSender::Target& target, const std::string& body, const std::stop_token& stop)
{
    try
    {
        return Http::SendAndWait({.Url = target.Url,
                                  .Method = "POST",
                                  .Headers = {{"Authorization", "Bearer " + target.Token},
                                              {"Content-Type", "application/json; charset=utf-8"}},
                                  .Body = body,
                                  .Seconds = TimeoutSeconds},
                                 stop)
            .Status;
    }
    catch (const Error&)
    {
        return 0;
    }
}
}

LiveStream::LiveStream(std::string device) : _session(Crypto::RandomId().substr(0, 8))
{
    _target.Source = {.Session = _session, .Build = {}, .Device = std::move(device)};
}

void LiveStream::Add(std::string_view kind, std::string_view text)
{
    if (_isCollecting && !text.empty())
        _queue.Add(Dates::NowMs(), kind, text);
}

void LiveStream::Wake()
{
    const std::lock_guard lock(_mutex);
    _isWoken = true;
    _changed.notify_all();
}

void LiveStream::Turn(bool isOn)
{
    if (_hasEnded || _hasFailed)
        return;
    if (isOn && !_thread.joinable())
    {
        _queue.SetCapacity(Capacity);
        try
        {
            _thread = std::jthread(
                [this](const std::stop_token& stop)
                {
                    try
                    {
                        Send(stop);
                    }
                    catch (const std::exception& error)
                    {
                        Fail(std::string("gondericisi durdu: ") + error.what());
                    }
                });
        }
        catch (const std::exception& error)
        {
            return Fail(std::string("baslatilamadi: ") + error.what());
        }
        pthread_setname_np(_thread.native_handle(), "TornikLive");
    }
    _isRefused = false;
    if (!_isCollecting)
        _queue.Clear(); // of what another thread was adding while it was turned off
    _isCollecting = isOn;
    {
        const std::lock_guard lock(_mutex);
        _target.IsOn = isOn;
        _target.Token.clear(); // it may be another player's
        if (!isOn)
            ++_target.Epoch;
    }
    _isOn = isOn;
    if (!isOn)
        _queue.Clear();
}

void LiveStream::Fail(std::string_view what)
{
    _hasFailed = true;
    _isOn = _isCollecting = false;
    _queue.Clear();
    GameLog::Warn("FieldReports: canli akis " + std::string(what));
}

// Whoever logs holds on to the stream meanwhile, the sender too; were its thread the last one to let go, it would have
// to wait for itself.
void LiveStream::End()
{
    Turn(false);
    _hasEnded = true;
    _thread = {};
}

void LiveStream::SetTarget(std::string url, std::string token)
{
    const std::lock_guard lock(_mutex);
    _target.Url = std::move(url);
    _target.Token = std::move(token);
}

std::string LiveStream::RefusedToken()
{
    const std::lock_guard lock(_mutex);
    return _refusedToken;
}

void LiveStream::SetBuild(std::string build)
{
    const std::lock_guard lock(_mutex);
    _target.Source.Build = std::move(build);
}

void LiveStream::Send(const std::stop_token& stop)
{
    const Stopwatch clock;
    LiveSender sender(
        _queue,
        [this]
        {
            const std::lock_guard lock(_mutex);
            return _target;
        },
        [&](const LiveSender::Target& target, const std::string& body)
        {
            const std::int32_t status = PostTo(target, body, stop);
            if (status == 401)
            {
                const std::lock_guard lock(_mutex);
                _refusedToken = target.Token;
            }
            return status;
        });
    while (!stop.stop_requested())
    {
        {
            std::unique_lock lock(_mutex);
            _changed.wait_for(lock, stop, Period, [this] { return _isWoken; });
            _isWoken = false;
        }
        if (!stop.stop_requested() && !_isRefused && !sender.Round(static_cast<std::int64_t>(clock.Ms())))
            _isRefused = true;
    }
}
}
