/*
 * Reads one line about how an earlier run ended and judges whether it deserves a report. Parse
 * splits the line and refuses it if a part or a number is missing. The reason is then an index
 * into a table of names and rules, which both other methods look up. A reason outside the table
 * still parses, but it is never reported and is named by its number.
 */
#include "Services/Diag/ExitRow.h"

#include <array>
#include <vector>

#include "Base/Text.h"

namespace Tornik::Services::Diag
{
namespace
{
enum class Report : std::uint8_t
{
    Never,
    IfSeen,
    Always
};
struct ReasonRule
{
    std::string_view Name;
    Report When;
};
// The place in the table is Android's number for the reason, from 0 for unknown to 16 for an
// updated package, so rows can't be moved or left out.
constexpr std::array<ReasonRule, 17> Reasons = {{{"unknown", Report::IfSeen},
                                                 {"exit_self", Report::Never},
                                                 {"signaled", Report::IfSeen},
                                                 {"low_memory", Report::IfSeen},
                                                 {"crash", Report::Always},
                                                 {"crash_native", Report::Always},
                                                 {"anr", Report::Always},
                                                 {"init_failure", Report::Always},
                                                 {"permission", Report::Never},
                                                 {"resources", Report::Always},
                                                 {"user_requested", Report::Never},
                                                 {"user_stopped", Report::Never},
                                                 {"dependency", Report::Never},
                                                 {"other", Report::IfSeen},
                                                 {"freezer", Report::IfSeen},
                                                 {"package_state", Report::Never},
                                                 {"package_updated", Report::Never}}};

const ReasonRule* RuleOf(std::int32_t reason)
{
    return reason >= 0 && reason < static_cast<std::int32_t>(Reasons.size())
               ? &Reasons[static_cast<std::size_t>(reason)]
               : nullptr;
}
}

bool ExitRow::IsWorthAReport() const
{
    const ReasonRule* const rule = RuleOf(Reason);
    // A lower importance means closer to the player. Low memory at 100 is reported and at 400 it
    // is not, while an ANR is reported at either. 0 means that none is known and counts as unseen.
    const bool wasSeen = Importance > 0 && Importance <= Visible;
    return rule && (rule->When == Report::Always || (rule->When == Report::IfSeen && wasSeen));
}

std::string ExitRow::ReasonName() const
{
    const ReasonRule* const rule = RuleOf(Reason);
    // A reason of 20, say, becomes "r20".
    return rule ? std::string(rule->Name) : "r" + std::to_string(Reason);
}

std::optional<ExitRow> ExitRow::Parse(std::string_view line)
{
    constexpr std::size_t numbers = 6;
    // Six numbers and the description. What is left of the line after them is the trace, which may
    // therefore contain separators itself.
    std::array<std::string_view, numbers + 1> parts; // up to the description
    for (std::string_view& part : parts)
    {
        const std::size_t end = line.find(Separator);
        part = line.substr(0, end);
        // Only the description may end the line without a separator; the trace is then empty.
        if (end == std::string_view::npos && &part != &parts.back())
            return std::nullopt;
        line = end == std::string_view::npos ? std::string_view() : line.substr(end + 1);
    }
    const auto at = Text::ParseInt64(parts[0]);
    const auto reason = Text::ParseInt(parts[1]);
    const auto status = Text::ParseInt(parts[2]);
    const auto importance = Text::ParseInt(parts[3]);
    const auto pss = Text::ParseInt64(parts[4]);
    const auto rss = Text::ParseInt64(parts[5]);
    // One unreadable number refuses the whole row, while description and trace may be empty.
    if (!at || !reason || !status || !importance || !pss || !rss)
        return std::nullopt;
    // The values go in by position, so their order must match that of the fields in ExitRow.
    return ExitRow{*at, *reason, *status, *importance, *pss, *rss, std::string(parts[6]), std::string(line)};
}
}
