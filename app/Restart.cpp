#include "app/Restart.h"

#include "platform/scene/Engine.h"

namespace client {

namespace {
std::function<void()> restartInOrder;
}

void RestartGame() { restartInOrder ? restartInOrder() : platform::Engine::Get().Restart(); }
void SetRestart(std::function<void()> restart) { restartInOrder = std::move(restart); }

} // namespace client
