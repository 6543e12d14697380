#include "ads/videos/AdPlateDialog.h"
#include "ui/Sample.h"

namespace client {

namespace {
const Samples samples("ads/videos", {{"AdPlateDialog", &AdPlateDialog::Display}});
}

} // namespace client
