#include "simulation/LastAction.h"

#include "app/Envelope.h"
#include "app/util/StringUtils.h"
#include "content/KnownETs.h"

namespace game {

namespace {

/// Returns numbers that change with most actions of the player, such as the number of turns. Used for saves of older
/// versions, which do not record actions.
std::string LegacyProgressOf(const Player& player) {
    std::string progress = fmt::format("{}", player.turns_completed());
    for (const int etid : {KnownETs::Coins, KnownETs::ResourceGems}) {
        const auto amount = player.wallet().find(etid);
        progress += fmt::format(" {}", amount == player.wallet().end() ? 0 : amount->second);
    }
    for (const auto& [track, level] :
         std::map<int, LevelState>(player.level_state().begin(), player.level_state().end()))
        progress += fmt::format(" {}:{}:{}", track, level.level_index(), level.xp_in_level());
    return progress;
}

/// Maximum numbers of recorded actions. They are high, so that a save can still be compared with another device's save
/// that is months old.
constexpr int maxActions = 1000, maxAbandonedActions = 100;
/// Marks the ids of actions from a save that the player did not continue. Older versions of the game ignore actions
/// with this prefix.
constexpr char abandonedPrefix = '!';

/// Maps parts of command names to the type of the action, such as "puzzle". TwoGamesDialog shows the type of the last
/// action.
constexpr std::pair<std::string_view, const char*> actionKinds[] = {
    {"SoloGame", "puzzle"},   {"SoloJourney", "journey"}, {"Wordly", "word"}, {"Varav", "letters"},
    {"WordJumble", "jumble"}, {"TurnTaken", "match"},     {"Match", "match"}, {"Purchase", "shop"}};

/// Returns the recorded actions, beginning with the latest.
auto ActionsOf(const Player& player) {
    return std::views::split(std::string_view(player.last_deed()), ' ') |
           std::views::transform([](auto action) { return std::string_view(action); });
}

/// Returns the id of a recorded action. The latest action is stored as "SECONDS-ID-TYPE", all earlier ones only as an
/// id.
std::string_view IdOf(std::string_view action) {
    return action.substr(action.starts_with(abandonedPrefix) ? 1 : action.find('-') + 1).substr(0, 8);
}

std::string_view LastAction(const Player& player) {
    const std::string_view actions = player.last_deed();
    return actions.substr(0, actions.find(' '));
}

bool HasAction(const Player& player, std::string_view action) {
    return std::ranges::any_of(ActionsOf(player), [&](auto known) { return IdOf(known) == IdOf(action); });
}

void SetActions(Player& player, std::string latestAction, const std::vector<std::string>& earlierActions = {}) {
    for (const std::string& action : earlierActions) latestAction.append(" ").append(action);
    for (const std::string_view action : ActionsOf(player) | std::views::drop(1) | std::views::take(maxActions - 1))
        latestAction.append(" ").append(action);
    player.set_last_deed(std::move(latestAction));
}

} // namespace

void RecordAction(Player& player, const PlayerCommand& command) {
    const std::string name = CaseName(command);
    const auto kind = std::ranges::find_if(actionKinds, [&](const auto& known) { return name.contains(known.first); });
    SetActions(player, fmt::format("{}-{}-{}", command.header().created_on().seconds(),
                                   command.header().command_id().substr(0, 8),
                                   kind == std::end(actionKinds) ? LastActionKind(player) : kind->second));
}

void RecordSharedProgress(Player& player, const std::string& progress) {
    if (player.last_deed().empty() || progress.empty() || IsLegacyProgress(progress) || HasAction(player, progress))
        return;
    SetActions(player, std::string(LastAction(player)), {std::string(IdOf(progress))});
}

void RecordChoice(Player& chosen, const Player& abandoned) {
    if (chosen.last_deed().empty()) return;
    std::vector<std::string> missing;
    for (const std::string_view action : ActionsOf(abandoned) | std::views::take(maxAbandonedActions))
        if (!HasAction(chosen, action)) missing.push_back(abandonedPrefix + std::string(IdOf(action)));
    SetActions(chosen, std::string(LastAction(chosen)), missing);
}

Time LastActionTime(const Player& player) {
    const std::string_view action = LastAction(player);
    const auto seconds = client::ParseNumber<std::int64_t>(action.substr(0, action.find('-')));
    return seconds ? platform::UnixEpoch + std::chrono::seconds(*seconds) : ToTime(player.last_save_date());
}

std::string LastActionKind(const Player& player) {
    const std::string_view action = LastAction(player);
    return std::string(action.substr(action.rfind('-') + 1));
}

bool ContainsActionsOf(const Player& later, const Player& earlier) {
    // Older versions of the game do not record actions. If one of them has added turns to `earlier`, only the number of
    // turns shows that.
    return !earlier.last_deed().empty() && earlier.turns_completed() <= later.turns_completed() &&
           HasAction(later, LastAction(earlier)) && !WasChosenOver(later, earlier);
}

bool WasChosenOver(const Player& chosen, const Player& abandoned) {
    const std::string action = abandonedPrefix + std::string(IdOf(LastAction(abandoned)));
    return std::ranges::any_of(ActionsOf(chosen), [&](auto known) { return known == action; });
}

/// Whether `later` may have contained the actions of `earlier` and dropped them, since a save keeps only the latest
/// ones.
static bool MayHaveDroppedActionsOf(const Player& later, const Player& earlier) {
    return ToTime(later.install_date()) == ToTime(earlier.install_date()) &&
           std::ranges::distance(ActionsOf(later)) >= maxActions &&
           std::ranges::none_of(ActionsOf(earlier), [&](auto action) { return HasAction(later, action); });
}

bool LacksActionsOf(const Player& other, const Player& save) {
    return !save.last_deed().empty() && LastAction(save) != LastAction(other) && !ContainsActionsOf(other, save) &&
           !MayHaveDroppedActionsOf(other, save);
}

std::string ProgressOf(const Player& player) {
    return player.last_deed().empty() ? LegacyProgressOf(player) : std::string(LastAction(player));
}

bool IsLegacyProgress(const std::string& progress) { return progress.contains(' '); }

} // namespace game
