#include "devtools/DeveloperDialog.h"
#include "ui/Sample.h"

namespace client {
namespace {

const Samples developerSamples("devtools", {{"Developer", [] { DeveloperDialog::Display(); }},
                                            {"Inventory", [] { DeveloperDialog::Display("Inventory"); }},
                                            {"TimeOverride", [] { DeveloperDialog::Display("Time Override"); }},
                                            {"Consent", [] { DeveloperDialog::Display("Test Compliance"); }},
                                            {"Ads", [] { DeveloperDialog::Display("Test Ads"); }},
                                            {"Locale", [] { DeveloperDialog::Display("Locale Debug"); }},
                                            {"Texts", [] { DeveloperDialog::Display("Texts"); }},
                                            {"Experiments", [] { DeveloperDialog::Display("Experiments"); }}});

} // namespace
} // namespace client
