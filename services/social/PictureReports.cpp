#include "services/social/PictureReports.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "services/social/Outbox.h"
#include "services/social/SocialManager.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"

namespace game {

PlayerCommand CreateProfilePictureReportedCommand(std::int64_t playerId) {
    ProfilePictureReportedCommand payload;
    payload.set_player_id(playerId);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ProfilePictureReportedCommand& command, CommandScope& scope) {
    scope.player.record.add_profile_pictures_reported(command.player_id());
    ProfilePictureReportedModelEvent event;
    event.set_player_id(command.player_id());
    scope.player.Raise(std::move(event));
    return OkResult();
}

void AddPictureReportCommands(CommandTable& commands) { commands.Add<ProfilePictureReportedCommand>(); }

} // namespace game

namespace client {

platform::Task<void> ReportProfilePicture(std::int64_t playerId) {
    if (Contains(GameState::Player->record.profile_pictures_reported(), playerId)) co_return;
    ServiceLocator::Social->RequestQueue->Add({"PlayerReporting", "ProfilePicture", {{"PlayerId", playerId}}});
    co_await Enqueue(game::CreateProfilePictureReportedCommand(playerId));
}

} // namespace client
