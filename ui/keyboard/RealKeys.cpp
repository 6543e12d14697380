#include "ui/keyboard/RealKeys.h"

#include "app/ServiceLocator.h"
#include "platform/input/Input.h"
#include "ui/UIManager.h"

namespace client {

bool RealKeys::IsCovered() { return ServiceLocator::UI && ServiceLocator::UI->IsDialogOpen(); }

void RealKeys::OnFrame() {
    auto& input = platform::Input::Get();
    if (IsCovered() && input.Selected() == node.Get()) input.Select(nullptr);
    if (!IsCovered() && !input.Selected()) input.Select(node.Get());
}

void RealKeys::OnDisabled() {
    if (platform::Input::Get().Selected() == node.Get()) platform::Input::Get().Select(nullptr);
}

} // namespace client
