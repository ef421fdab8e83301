#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

#include "Base/Task.h"
#include "Services/Backend/ITelemetryTransport.h"
#include "Services/Diag/PendingFile.h"

namespace Tornik::Services::Diag
{
// What waits for the backend, and its way there: a few lines at a time, at the start and on coming back. What can't be
// delivered now waits on; what is refused is dropped, and so is everything when the player doesn't share how the game
// runs.
class Outbox
{
public:
    static constexpr const char* ReportsFile = "diag-pending.jsonl";
    static constexpr const char* SessionsFile = "perf-pending.jsonl";

    [[nodiscard]] static Outbox& Reports();  // of trouble
    [[nodiscard]] static Outbox& Sessions(); // how the game ran

    [[nodiscard]] static bool IsAnyBusy();

    PendingFile File;
    Task<> Send(); // never raises; does nothing while another one is under way

private:
    struct Kind
    {
        Backend::TelemetryKind Is;
        const char* FileName;
        char Prefix; // of the rows
        std::size_t RowsPerRequest;
        const char* Name; // in the log
    };
    explicit Outbox(const Kind& kind) : File(kind.FileName), _kind(kind) {}

    Task<> SendAll();

    const Kind _kind;
    bool _isBusy = false;
};
}
