#include "simulation/LastDeed.h"

#include "app/util/StringUtils.h"
#include "content/KnownETs.h"

namespace game {

namespace {

/// What most of what he does changes.
std::string FiguresOf(const Player& player) {
    std::string figures = fmt::format("{}", player.turns_completed());
    for (const int etid : {KnownETs::Coins, KnownETs::ResourceGems}) {
        const auto amount = player.wallet().find(etid);
        figures += fmt::format(" {}", amount == player.wallet().end() ? 0 : amount->second);
    }
    for (const auto& [track, level] : std::map(player.level_state().begin(), player.level_state().end()))
        figures += fmt::format(" {}:{}:{}", track, level.level_index(), level.xp_in_level());
    return figures;
}

} // namespace

void NoteDeed(Player& player, const PlayerCommandHeader& command) {
    player.set_last_deed(fmt::format("{}-{}", command.created_on().seconds(), command.command_id()));
}

Time LastPlayedOn(const Player& player) {
    const std::string_view deed = player.last_deed();
    const auto seconds = client::ParseNumber<std::int64_t>(deed.substr(0, deed.find('-')));
    return seconds ? platform::UnixEpoch + std::chrono::seconds(*seconds) : ToTime(player.last_save_date());
}

bool IsInFigures(const std::string& progress) { return progress.contains(' '); }

std::string ProgressOf(const Player& player) {
    return player.last_deed().empty() ? FiguresOf(player) : player.last_deed();
}

} // namespace game
