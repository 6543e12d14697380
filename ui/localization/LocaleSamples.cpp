#include "ui/localization/LocaleDialog.h"
#include "ui/Sample.h"

namespace client {
namespace {

const Samples localeSamples("localization", {{"LocaleDialog", [] { return LocaleDialog::Display(); }}});

} // namespace
} // namespace client
