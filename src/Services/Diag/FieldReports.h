#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Event.h"
#include "Engine/Scene/Component.h"

namespace Tornik::Services::Diag
{
// Remembers what happened last, so that a report from the field can tell how it came about. Lives for the whole run.
class FieldReports final : public Component
{
public:
    struct Entry
    {
        std::string Kind; // "net" or "log"
        std::string Line;
    };
    static constexpr std::size_t MaxCrumbs = 200;

    static FieldReports& Install();
    static void Crumb(std::string_view line);   // "net …" is of its own kind
    static void AddName(std::string_view name); // names that no report may show

    [[nodiscard]] static const std::deque<Entry>& Crumbs();

    void Created() override;

private:
    Subscription _pause;
};
}
