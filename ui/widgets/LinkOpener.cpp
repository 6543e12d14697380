#include "ui/widgets/LinkOpener.h"

#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "platform/draw/Text.h"
#include "platform/scene/Engine.h"

namespace client {

void LinkOpener::OnPointerClick(platform::PointerEvent& event) {
    const auto* label = node->Get<platform::Text>();
    const auto localPoint = platform::Engine::Get().ScreenToLocal(event.position, *node);
    if (!label || !localPoint) return;
    if (const std::string_view link = label->LinkAt(*localPoint); !link.empty())
        platform::Devices::Get().systemServices.OpenUrl(std::string(link));
}

} // namespace client
