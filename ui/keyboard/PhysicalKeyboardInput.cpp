#include "ui/keyboard/PhysicalKeyboardInput.h"

#include "app/ServiceLocator.h"
#include "platform/input/Input.h"
#include "ui/UIManager.h"

namespace client {

bool PhysicalKeyboardInput::IsCovered() { return ServiceLocator::UI && ServiceLocator::UI->IsDialogOpen(); }

void PhysicalKeyboardInput::OnFrame() {
    auto& input = platform::Input::Get();
    if (IsCovered() && input.Selected() == node.Get()) input.Select(nullptr);
    if (!IsCovered() && !input.Selected()) input.Select(node.Get());
}

void PhysicalKeyboardInput::OnDisabled() {
    if (platform::Input::Get().Selected() == node.Get()) platform::Input::Get().Select(nullptr);
}

} // namespace client
