#pragma once

#include "Services/Ads/NoAds.h"

namespace Tornik::UI
{
// Ads that could be watched: `left` of each kind today.
class SampleAds final : public Services::NoAdsService
{
public:
    explicit SampleAds(std::int32_t left) : _left(left) {}

    [[nodiscard]] bool Available() const override { return true; }
    [[nodiscard]] bool CanWatch(Services::AdKind, const std::string&) const override { return _left > 0; }
    [[nodiscard]] std::int32_t Left(Services::AdKind) const override { return _left; }

private:
    std::int32_t _left;
};
}
