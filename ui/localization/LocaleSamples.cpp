#include "ui/localization/LocaleDialog.h"
#include "ui/Sample.h"

namespace client {
namespace {

const Samples samples("localization", {{"LocaleDialog", [] { return LocaleDialog::Display(); }}});

} // namespace
} // namespace client
