#include "Services/Diag/LiveSender.h"

#include "Base/Dates.h"
#include "Base/Format.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Diag
{
bool LiveSender::Round(std::int64_t now)
{
    for (std::int32_t posts = 0; posts < MostPosts; ++posts)
    {
        const Target target = _ask();
        if (target.Epoch != _epoch)
        {
            _epoch = target.Epoch;
            _batch.clear();
        }
        if (!target.IsOn || target.Url.empty() || target.Token.empty() || target.Token == _deadToken)
            return true;
        if (_batch.empty())
        {
            _batch = _queue.TakeBatch(target.Source, _batches + 1);
            if (_batch.empty())
                return true;
            ++_batches;
            _failingSince = -1;
        }
        const Outcome outcome = Judge(_post(target, _batch), target, now);
        if (outcome != Outcome::Waits)
            _batch.clear();
        if (outcome != Outcome::Settled)
            return outcome == Outcome::Waits;
    }
    return true;
}

LiveSender::Outcome LiveSender::Judge(std::int32_t status, const Target& target, std::int64_t now)
{
    switch (status)
    {
    case 200:
    case 400: // it will never be taken
        return Outcome::Settled;
    case 401:
        _deadToken = target.Token;
        return Outcome::Waits;
    case 403:
    case 404: // there is no such function, and there won't be one a second later
        return Outcome::Refused;
    default:
        break;
    }
    if (_failingSince < 0)
        _failingSince = now;
    if (now - _failingSince < PatienceMs)
        return Outcome::Waits;
    GiveUp(status);
    return Outcome::Waits;
}

void LiveSender::GiveUp(std::int32_t status)
{
    _batch.clear();
    if (++_givenUp == 1)
        GameLog::Warn(Format("FieldReports: canli akis paketi gonderilemedi (son durum {0}), atildi", status));
    _queue.Add(Dates::NowMs(), LiveQueue::Lost, Format("paket atildi (durum {0}, {1}. kez)", status, _givenUp));
}
}
