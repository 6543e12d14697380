#include "lobby/rate_app/RateAppSoftPromptDialog.h"
#include "ui/Sample.h"

namespace client {
namespace {

const Samples samples("lobby", {{"RateAppSoftPromptDialog", [] { return RateAppSoftPromptDialog::Display(); }}});

} // namespace
} // namespace client
