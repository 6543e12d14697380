#include "services/reporting/Reporting.h"

#include "analytics/AnalyticsManager.h"
#include "analytics/consent/ComplianceManager.h"
#include "platform/devices/Devices.h"
#include "services/reporting/AdjustManager.h"
#include "state/FeatureHooks.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Loc.h"

namespace client {

namespace json = platform::json;

void RegisterReporting(Features& features) {
    features.At(LifecycleEvent::EveryFrame, [] {
        if (ServiceLocator::Compliance) ServiceLocator::Compliance->Update();
        if (ServiceLocator::Analytics) ServiceLocator::Analytics->Update();
    });
    features.At(LifecycleEvent::Suspend, [] {
        if (ServiceLocator::Analytics) ServiceLocator::Analytics->OnPause();
    });
    game::FeatureHooks::LogSubscriptionRevenue = [](const std::string& product, double dollars) {
        if (ServiceLocator::Analytics) ServiceLocator::Analytics->LogRevenue({product, dollars, true});
    };
    game::AddInstallLabelCommand(*features.commands);
    RegisterAttributionRequirements();
}

void SimulateConsentForms() {
    for (const char* form : {"ConsentGate.ShowForm", "ConsentGate.ShowOptions"})
        platform::Devices::Get().bridge.Serve(
            form, [](json::object) -> platform::Task<platform::DeviceResult<json::value>> {
                const bool agrees = co_await ConfirmDialog::Display(
                    ConfirmDisposition::Positive, Loc::alize(game::Embedded, "consent_header"),
                    Loc::alize(game::Embedded, "consent_body"), Loc::alize(game::Embedded, "consent_agree"),
                    Loc::alize(game::Embedded, "consent_refuse"), true);
                co_return json::value(agrees);
            });
}

} // namespace client
