#pragma once

#include "Services/Ads/IAdProvider.h"

namespace Tornik::Services
{
// Shows the game's own test ads, to players whom the backend has chosen for them.
class TestAdProvider final : public IAdProvider
{
public:
    [[nodiscard]] bool Configured() const override { return true; }
    [[nodiscard]] bool Working() const override { return true; }
    [[nodiscard]] bool Ready() const override { return true; }
    [[nodiscard]] bool IsTest() const override { return true; }
    Event<>& ReadyChanged() override { return _readyChanged; }
    void Start(const std::string&) override {}
    void Show(Core::Meta::AdKind kind, const std::string& ticket, std::function<void(AdShow)> done) override;

private:
    Event<> _readyChanged;
};
}
