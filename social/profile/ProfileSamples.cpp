#include "social/profile/CustomCountryDialog.h"
#include "ui/Sample.h"

namespace client {

static const Samples profileSamples("social/profile",
                                    {{"CustomCountry", [] { return CustomCountryDialog::Display(); }}});

} // namespace client
