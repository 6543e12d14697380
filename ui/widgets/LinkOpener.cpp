#include "ui/widgets/LinkOpener.h"

#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "platform/draw/Text.h"
#include "platform/scene/Engine.h"

namespace client {

void LinkOpener::OnPointerClick(platform::PointerEvent& event) {
    const auto* label = node->Get<platform::Text>();
    const auto place = platform::Engine::Get().ScreenToLocal(event.position, *node);
    if (!label || !place) return;
    if (const std::string_view link = label->LinkAt(*place); !link.empty())
        platform::Devices::Get().systemServices.OpenUrl(std::string(link));
}

} // namespace client
