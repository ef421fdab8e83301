/*
 * Gathers the audit's findings, frame by frame, into one text, a count and a list of faults.
 */
#include "Trials/Tours/FitReport.h"

#include "Base/Format.h"
#include "Engine/Device/Device.h"
#include "Trials/Audit/UiFitAudit.h"
#include "Trials/Tours/UiAuditTour.h"

namespace Tornik::UI
{
// A coroutine that waits for the check, so it takes its arguments by value to keep them until
// then.
Task<> FitReport::Judge(Ref<Ui::Element> root, std::string label, std::string picture)
{
    const auto findings =
        co_await UiFitAudit::CheckFrame(root, UiAuditTour::SafeArea(*root), Device::DataFile(picture));
    Findings += static_cast<std::int32_t>(findings.size());
    Text += UiFitAudit::Format(label, findings);
    for (const std::string& fault : UiFitAudit::Faults(findings))
        Faults.push_back(label + " " + fault);
}

std::string FitReport::Totals() const
{
    return Format("# toplam bulgu: {0}\n# kapi bulgusu (KUCUK haric, sifir olmali): {1}\n", Findings, Faults.size());
}
}
