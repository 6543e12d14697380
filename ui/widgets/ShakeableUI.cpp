#include "ui/widgets/ShakeableUI.h"

#include "platform/motion/Move.h"

namespace client {

void ShakeableUI::Describe(platform::Description& d) {
    d.Bind<&ShakeableUI::ShakeDur, &ShakeableUI::ShakeStr, &ShakeableUI::BeginShake>();
    d.Optional<&ShakeableUI::ShakeVibrato>();
}

void ShakeableUI::BeginShake() {
    shake.Finish(); // ends an earlier shake, so that the node is back at its position
    shake = Shake(*node, ShakeStr, platform::Seconds(ShakeDur), ShakeVibrato);
}

} // namespace client
