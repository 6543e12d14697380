#include "social/profile/CustomCountryDialog.h"
#include "ui/Sample.h"

namespace client {

static const Samples samples("social/profile", {{"CustomCountry", [] { return CustomCountryDialog::Display(); }}});

} // namespace client
