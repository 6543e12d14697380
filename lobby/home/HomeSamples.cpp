#include "app/ServiceLocator.h"
#include "lobby/home/LobbyScene.h"
#include "match/practice/PracticeStarter.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

platform::Task<void> OpenHome(int matches) {
    for (int i = 0; i < matches; ++i) co_await PracticeStarter::Begin(PracticeStarter::ChooseDifficulty(), "sample");
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
}

platform::Task<void> OpenMatch() {
    co_await OpenHome(0);
    co_await dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene()).PlayNewMatch("sample");
}

const Samples samples("lobby", {
                                   {"Home", [] { return OpenHome(6); }},
                                   {"Home-first-start", [] { return OpenHome(0); }},
                                   {"Match", &OpenMatch},
                               });

} // namespace
} // namespace client
