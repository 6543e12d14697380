#include "game/boot/PlayingAlone.h"

#include "app/GameState.h"
#include "app/net/HttpRequestManager.h"
#include "app/net/ServiceClient.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "app/util/GameFile.h"
#include "game/boot/LocalIdentity.h"
#include "platform/core/Log.h"
#include "ui/Payment.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

namespace client {

namespace {

const platform::Log logger("client.PlayingAlone");

bool isLooking = false;

/// Back to everybody, as soon as there is an answer. He is not torn out of a game.
platform::Task<void> LookForService() {
    const BusyScope busy(isLooking);
    if (!busy) co_return;
    const HttpResponse answer = co_await ServiceLocator::Requests->Get(AddressOfHost(LeftHost()) + "/Discover", {});
    const bool isBusy = ServiceLocator::UI->IsDialogOpen() || HomeEntries::Get().isMatchInFront();
    if (answer.StatusCode > 0 && !isBusy) RestartGame();
}

/// Above the matches: why those with others are not there.
class OfflineRow : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Bind<&OfflineRow::OnTryClicked>(); }

private:
    void OnTryClicked() { RestartGame(); }
};

} // namespace

bool CanPlayAlone() {
    const std::int64_t player = FindLocalPlayer();
    return player && ExistsWithLength(SaveFolder() / fmt::format("{}.bytes", player));
}

void PlayAlone() {
    logger.Warn("The service cannot be reached: the game goes on without it");
    LeaveHost(true);
}

void RegisterPlayingAlone(Features& features) {
    HomeEntries::Get().Show<OfflineRow>(MatchListRow::Offline, "UI/Lobby/OfflineRow",
                                        [] { return !LeftHost().empty(); });
    features.At(Moment::Return, [] {
        if (!LeftHost().empty() && GameState::LoadComplete) WrapErrors(LookForService());
    });
}

} // namespace client
