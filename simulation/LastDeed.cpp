#include "simulation/LastDeed.h"

#include "app/Envelope.h"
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

/// One for each save that was sent: months later another device may still know none but that one.
constexpr int deedsKept = 1000, deedsInFull = 20;

/// By what the names of their commands have in common.
constexpr std::pair<std::string_view, const char*> games[] = {
    {"SoloGame", "puzzle"},   {"SoloJourney", "journey"}, {"Wordly", "word"}, {"Varav", "letters"},
    {"WordJumble", "jumble"}, {"TurnTaken", "match"},     {"Match", "match"}, {"Purchase", "shop"}};

/// The latest first.
auto DeedsOf(const Player& player) {
    return std::views::split(std::string_view(player.last_deed()), ' ') |
           std::views::transform([](auto deed) { return std::string_view(deed); });
}

/// All that is left of older ones.
std::string_view IdOf(std::string_view deed) { return deed.substr(deed.find('-') + 1).substr(0, 8); }

std::string_view LastDeed(const Player& player) {
    const std::string_view deeds = player.last_deed();
    return deeds.substr(0, deeds.find(' '));
}

} // namespace

void NoteDeed(Player& player, const PlayerCommand& command, bool isLastKnownElsewhere) {
    const std::string name = CaseName(command);
    const auto game = std::ranges::find_if(games, [&](const auto& known) { return name.contains(known.first); });
    std::string deeds =
        fmt::format("{}-{}-{}", command.header().created_on().seconds(), command.header().command_id().substr(0, 8),
                    game == std::end(games) ? LastPlayed(player) : game->second);
    for (int count = 1; const std::string_view deed : DeedsOf(player) | std::views::drop(isLastKnownElsewhere ? 0 : 1) |
                                                          std::views::take(deedsKept - 1))
        deeds.append(" ").append(count++ < deedsInFull ? deed : IdOf(deed));
    player.set_last_deed(std::move(deeds));
}

Time LastPlayedOn(const Player& player) {
    const std::string_view deed = LastDeed(player);
    const auto seconds = client::ParseNumber<std::int64_t>(deed.substr(0, deed.find('-')));
    return seconds ? platform::UnixEpoch + std::chrono::seconds(*seconds) : ToTime(player.last_save_date());
}

std::string LastPlayed(const Player& player) {
    const std::string_view deed = LastDeed(player);
    return std::string(deed.substr(deed.rfind('-') + 1));
}

bool HasComeFrom(const Player& later, const Player& earlier) {
    // Programs before this one leave his deeds as they were, but count his turns.
    return !earlier.last_deed().empty() && earlier.turns_completed() <= later.turns_completed() &&
           std::ranges::any_of(DeedsOf(later), [&](auto deed) { return IdOf(deed) == IdOf(LastDeed(earlier)); });
}

std::string ProgressOf(const Player& player) {
    return player.last_deed().empty() ? FiguresOf(player) : std::string(LastDeed(player));
}

bool IsInFigures(const std::string& progress) { return progress.contains(' '); }

} // namespace game
