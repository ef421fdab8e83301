#include "Services/Backend/NakamaWallet.h"

#include "Base/Format.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Meta/Wallet/AdConsent.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Services/Ads/AdDevice.h"
#include "Services/SaveService.h"

namespace Tornik::Services::Backend
{
using namespace Core::Meta;
using MiniJson::Body;

template <typename Reply>
void NakamaWallet::AskAds(std::string id, std::string payload, Parser<Reply> parse,
                          std::function<void(std::optional<Reply>)> done)
{
    Run<std::optional<Reply>>(
        "Ads: " + id, [this, id, payload, parse] { return AdJob<Reply>(id, payload, parse); }, std::move(done))
        .Forget();
}

template <typename Reply>
Task<std::optional<Reply>> NakamaWallet::AdJob(std::string id, std::string payload, Parser<Reply> parse)
{
    // The race whose reward an ad doubles must be booked first.
    if constexpr (std::is_same_v<Reply, AdOfferReply>)
    {
        const bool isSynced = co_await SyncOnce(false);
        if (!isSynced || !WalletSync::Synced(SaveService::State()))
            co_return std::nullopt;
    }
    const CallReply reply = co_await Call(id, payload);
    if (!reply.Ok())
    {
        if (reply.Status != 0)
            GameLog::Warn(Format("Ads: {0} {1}: {2}", id, reply.Status, reply.Error));
        co_return std::nullopt;
    }
    std::optional<Reply> answer = parse(reply.Payload);
    if constexpr (std::is_same_v<Reply, AdStatusReply>)
        if (answer && answer->State)
            Apply(*answer->State);
    co_return answer;
}

void NakamaWallet::AdGet(std::function<void(std::optional<AdView>)> done)
{
    AskAds<AdView>(
        "ad_get", "{}",
        [this](const std::string& json)
        {
            auto view = AdView::TryParseGet(json);
            if (view)
                _adView = view;
            return view;
        },
        std::move(done));
}

void NakamaWallet::AdOffer(AdKind kind, std::string reference, std::function<void(std::optional<AdOfferReply>)> done)
{
    AskAds<AdOfferReply>(
        "ad_offer",
        Body()
            .Add("kind", AdRules::Wire(kind))
            .Add("ref", reference)
            .Add("region", AdConsent::Code(AdDevice::Region())),
        [this](const std::string& json) { return AdOfferReply::Parse(json, _adView); }, std::move(done));
}

void NakamaWallet::AdStatus(std::string ticket, std::function<void(std::optional<AdStatusReply>)> done)
{
    AskAds<AdStatusReply>(
        "ad_status", Body().Add("ticket", ticket),
        [this](const std::string& json) { return AdStatusReply::Parse(json, _adView); }, std::move(done));
}
void NakamaWallet::AdTest(std::string ticket, std::function<void(std::optional<AdStatusReply>)> done)
{
    AskAds<AdStatusReply>(
        "ad_test", Body().Add("ticket", ticket),
        [this](const std::string& json) { return AdStatusReply::Parse(json, _adView); }, std::move(done));
}
}
