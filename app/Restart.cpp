#include "app/Restart.h"

#include "platform/scene/Engine.h"

namespace client {

namespace {
std::function<void()> restartHandler;
}

void RestartGame() { restartHandler ? restartHandler() : platform::Engine::Get().Restart(); }
void SetRestart(std::function<void()> restart) { restartHandler = std::move(restart); }

} // namespace client
