#pragma once

#include "Services/Answer.h"
#include "Services/Backend/ICupService.h"
#include "Services/Backend/IEliteService.h"

namespace Tornik::Services::Backend
{
// Without a backend there is nobody to compete with: no group, no board, no list.
class LocalCupService final : public ICupService
{
public:
    void Join(std::int32_t, std::int32_t, std::function<void(std::int32_t)> done) override { Answer(done, -1); }
    void Submit(std::int32_t, std::int32_t, std::int32_t, std::string, std::int32_t, std::int32_t,
                std::function<void(bool)> done) override
    {
        Answer(done, false);
    }
    void Board(std::int32_t, std::int32_t, std::int32_t, std::function<void(Rows)> done) override { Answer(done, {}); }
    void Live(std::function<void(std::optional<Core::Meta::CupLiveView>)> done) override { Answer(done, {}); }
};

class LocalEliteService final : public IEliteService
{
public:
    void Publish(std::int32_t, std::string, std::int32_t, std::int32_t, std::function<void(bool)> done) override
    {
        Answer(done, false);
    }
    void Remove(std::int32_t, std::function<void(bool)> done) override { Answer(done, false); }
    void Top(std::int32_t, std::function<void(List)> done) override { Answer(done, {}); }
};
}
