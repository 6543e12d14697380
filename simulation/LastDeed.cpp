#include "simulation/LastDeed.h"

#include "app/Envelope.h"
#include "app/util/StringUtils.h"
#include "content/KnownETs.h"

namespace game {

namespace {

/// Returns the progress as figures, which most actions change.
std::string FiguresOf(const Player& player) {
    std::string figures = fmt::format("{}", player.turns_completed());
    for (const int etid : {KnownETs::Coins, KnownETs::ResourceGems}) {
        const auto amount = player.wallet().find(etid);
        figures += fmt::format(" {}", amount == player.wallet().end() ? 0 : amount->second);
    }
    for (const auto& [track, level] :
         std::map<int, LevelState>(player.level_state().begin(), player.level_state().end()))
        figures += fmt::format(" {}:{}:{}", track, level.level_index(), level.xp_in_level());
    return figures;
}

/// Maximum number of recorded actions. Old ones have to stay, as another device may have a save that is months old.
constexpr int deedsKept = 1000, leftDeedsKept = 100;
/// Precedes the id of an action in an abandoned save. Older versions treat it as an unknown action.
constexpr char leftMark = '!';

/// Parts of command names, and the kind of action that they stand for.
constexpr std::pair<std::string_view, const char*> games[] = {
    {"SoloGame", "puzzle"},   {"SoloJourney", "journey"}, {"Wordly", "word"}, {"Varav", "letters"},
    {"WordJumble", "jumble"}, {"TurnTaken", "match"},     {"Match", "match"}, {"Purchase", "shop"}};

/// Returns the actions, the latest first.
auto DeedsOf(const Player& player) {
    return std::views::split(std::string_view(player.last_deed()), ' ') |
           std::views::transform([](auto deed) { return std::string_view(deed); });
}

/// Returns the id of an action, which is all that is kept of older ones.
std::string_view IdOf(std::string_view deed) {
    return deed.substr(deed.starts_with(leftMark) ? 1 : deed.find('-') + 1).substr(0, 8);
}

std::string_view LastDeed(const Player& player) {
    const std::string_view deeds = player.last_deed();
    return deeds.substr(0, deeds.find(' '));
}

bool Names(const Player& player, std::string_view deed) {
    return std::ranges::any_of(DeedsOf(player), [&](auto known) { return IdOf(known) == IdOf(deed); });
}

void SetDeeds(Player& player, std::string last, const std::vector<std::string>& more = {}) {
    for (const std::string& deed : more) last.append(" ").append(deed);
    for (const std::string_view deed : DeedsOf(player) | std::views::drop(1) | std::views::take(deedsKept - 1))
        last.append(" ").append(deed);
    player.set_last_deed(std::move(last));
}

} // namespace

void RecordDeed(Player& player, const PlayerCommand& command) {
    const std::string name = CaseName(command);
    const auto game = std::ranges::find_if(games, [&](const auto& known) { return name.contains(known.first); });
    SetDeeds(player, fmt::format("{}-{}-{}", command.header().created_on().seconds(),
                                 command.header().command_id().substr(0, 8),
                                 game == std::end(games) ? LastPlayed(player) : game->second));
}

void RecordSharedProgress(Player& player, const std::string& progress) {
    if (player.last_deed().empty() || progress.empty() || IsLegacyProgress(progress) || Names(player, progress)) return;
    SetDeeds(player, std::string(LastDeed(player)), {std::string(IdOf(progress))});
}

void RecordChoice(Player& chosen, const Player& left) {
    if (chosen.last_deed().empty()) return;
    std::vector<std::string> missing;
    for (const std::string_view deed : DeedsOf(left) | std::views::take(leftDeedsKept))
        if (!Names(chosen, deed)) missing.push_back(leftMark + std::string(IdOf(deed)));
    SetDeeds(chosen, std::string(LastDeed(chosen)), missing);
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

bool ContainsActionsOf(const Player& later, const Player& earlier) {
    // Older versions do not record actions, but count turns.
    return !earlier.last_deed().empty() && earlier.turns_completed() <= later.turns_completed() &&
           Names(later, LastDeed(earlier)) && !WasChosenOver(later, earlier);
}

bool WasChosenOver(const Player& chosen, const Player& left) {
    const std::string deed = leftMark + std::string(IdOf(LastDeed(left)));
    return std::ranges::any_of(DeedsOf(chosen), [&](auto known) { return known == deed; });
}

/// Whether the earlier save is so old that the later one has dropped its actions.
static bool HasForgotten(const Player& later, const Player& earlier) {
    return ToTime(later.install_date()) == ToTime(earlier.install_date()) &&
           std::ranges::distance(DeedsOf(later)) >= deedsKept &&
           std::ranges::none_of(DeedsOf(earlier), [&](auto deed) { return Names(later, deed); });
}

bool LacksActionsOf(const Player& elsewhere, const Player& here) {
    return !here.last_deed().empty() && LastDeed(here) != LastDeed(elsewhere) && !ContainsActionsOf(elsewhere, here) &&
           !HasForgotten(elsewhere, here);
}

std::string ProgressOf(const Player& player) {
    return player.last_deed().empty() ? FiguresOf(player) : std::string(LastDeed(player));
}

bool IsLegacyProgress(const std::string& progress) { return progress.contains(' '); }

} // namespace game
