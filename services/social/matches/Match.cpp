#include "services/social/matches/Match.h"

#include "app/util/Lists.h"
#include "app/util/StringUtils.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "services/storage/StorageManager.h"
#include "state/BoardSizes.h"
#include "ui/UntrustedText.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

namespace {

std::shared_ptr<game::QuibbletGameState> ReadState(std::string_view text) {
    auto state = std::make_shared<game::QuibbletGameState>();
    google::protobuf::util::JsonParseOptions options;
    // The opponent may have a newer version of the game, which sends additional fields.
    options.ignore_unknown_fields = true;
    return google::protobuf::util::JsonStringToMessage(std::string(text), state.get(), options).ok() ? state : nullptr;
}

std::string WriteState(const game::QuibbletGameState& state) {
    std::string text;
    if (!google::protobuf::util::MessageToJsonString(state, &text).ok())
        throw std::runtime_error("A match state cannot be written as JSON");
    return json::serialize(json::value(text));
}

std::nullopt_t FailParsing(const std::string& why) {
    logger.Error("Failed to parse match, {}", why);
    return std::nullopt;
}

/// Reads a list of player ids. Returns none if the list is missing, or if an entry is not a whole number.
std::optional<std::vector<std::int64_t>> ReadPlayers(const json::object& members, std::string_view key) {
    const json::array* list = SafeGetList(members, key);
    if (!list || !std::ranges::all_of(*list, [](const json::value& id) { return id.is_int64(); })) return {};
    return SafeGetPidList(members, key);
}

std::map<std::int64_t, std::int64_t> ReadDeposits(const json::object& members) {
    std::map<std::int64_t, std::int64_t> deposits;
    const json::object* raw = SafeGetDict(members, "DepositedStakes");
    for (const auto& [key, amount] : raw ? *raw : json::object()) {
        const auto player = ParseNumber<std::int64_t>(key);
        if (!player || !amount.is_int64())
            logger.Error("Skipping a deposit without a player or an amount");
        else if (amount.get_int64() > 0)
            deposits[*player] = amount.get_int64();
    }
    return deposits;
}

/// Reads the bot's next move. Returns none if the match has no such move.
std::optional<PendingTurn> ReadPendingTurn(const json::object& members) {
    PendingTurn turn{.HappensOn = SafeGetLong(members, "BotActsOn"),
                     .SerializedNewGameState = SafeGetString(members, "BotNextMoveRaw"),
                     .BotNewMoveDescription = SafeGetString(members, "BotNewMoveDescription"),
                     .BotNextMovePNTitle = SafeGetString(members, "BotNextMovePNTitle"),
                     .BotNextMovePNBody = SafeGetString(members, "BotNextMovePNBody"),
                     .BotMatchCompletedText = SafeGetString(members, "BotMatchCompletedText"),
                     .BotNextMoveCompleted = SafeGetBool(members, "BotNextMoveCompleted")};
    return turn.SerializedNewGameState.empty() ? std::nullopt : std::optional(std::move(turn));
}

} // namespace

StoredBoard::StoredBoard(const game::QuibbletGameState& board)
    : state(std::make_shared<game::QuibbletGameState>(board)), isParsed(true) {}

const std::string& StoredBoard::Serialized() const {
    if (serialized.empty() && state) serialized = WriteState(*state);
    return serialized;
}

const game::QuibbletGameState* StoredBoard::State() const {
    if (std::exchange(isParsed, true)) return state.get();
    json::error_code parseError;
    const json::value text = json::parse(serialized, parseError);
    if (!parseError && text.is_string()) state = ReadState(text.get_string());
    if (!state) logger.Error("Caught exception deserializing inline match state of {}", matchId);
    return state.get();
}

std::optional<game::QuibbletGameState> PendingTurn::NewGameState() const {
    const auto state = ReadState(SerializedNewGameState);
    if (state) return *state;
    logger.Error("Failed to parse pending turn");
    return {};
}

std::optional<Match> Match::Parse(const json::object& members, std::int64_t myPlayerId,
                                  const std::map<std::string, client::FormatConfiguration>& formats) {
    Match match;
    match.MyPlayerId = myPlayerId;
    for (const auto& [key, field] : {std::pair("UniqueId", &Match::UniqueId),
                                     {"Locale", &Match::Locale},
                                     {"LastMoveMeta", &Match::LastMoveMeta},
                                     {"GameMeta", &Match::GameMeta},
                                     {"Status", &Match::Status},
                                     {"Level", &Match::Level},
                                     {"Source", &Match::Source},
                                     {"QueueName", &Match::QueueName},
                                     {"RematchOf", &Match::RematchOf},
                                     {"Difficulty", &Match::Difficulty},
                                     {"GameEndDescription", &Match::GameEndDescription},
                                     {"InvitationId", &Match::InvitationId},
                                     {"FormatName", &Match::FormatName},
                                     {"BotMatchChatText", &Match::BotMatchChatText}})
        match.*field = SafeGetString(members, key);
    for (const auto& [key, field] : {std::pair("ActivePlayer", &Match::ActivePlayer),
                                     {"CreatedBy", &Match::CreatedBy},
                                     {"CreatedOn", &Match::CreatedOn},
                                     {"FinishedOn", &Match::FinishedOn},
                                     {"LastMoveOn", &Match::LastMoveOn},
                                     {"ExpiresOn", &Match::ExpiresOn},
                                     {"ConcededBy", &Match::ConcededBy},
                                     {"BotActsOn", &Match::BotActsOn},
                                     {"LastBotMoveOn", &Match::LastBotMoveOn},
                                     {"BotMatchChatSendTime", &Match::BotMatchChatSendTime}})
        match.*field = SafeGetLong(members, key);
    for (const auto& [key, field] : {std::pair("IsBotMatch", &Match::IsBotMatch),
                                     {"Conceded", &Match::Conceded},
                                     {"CalledOff", &Match::IsCalledOff},
                                     {"TimedOut", &Match::TimedOut},
                                     {"CanBeExpired", &Match::CanBeExpired},
                                     {"IsActiveMatch", &Match::IsActiveMatch},
                                     {"IsRematch", &Match::IsRematch},
                                     {"WasSilentInvite", &Match::WasSilentInvite},
                                     {"StoreGameStateOnMatch", &Match::StoreGameStateOnMatch}})
        match.*field = SafeGetBool(members, key);
    // The level's id is used as a file name.
    if (match.Level.size() > 100 || match.Level.contains('/')) match.Level.clear();
    if (!IsAssetName(match.Locale)) match.Locale.clear(); // the locale is used as a folder name
    // Replaces an unknown difficulty, since victories are counted by difficulty. It may be empty while the match has no
    // board yet.
    if (!Contains(game::BoardSizes, match.Difficulty) &&
        !(match.Difficulty.empty() && match.Status == MatchStatus_Init))
        match.Difficulty = game::BoardSizes.front();
    match.TurnCount = SafeGetInt(members, "TurnCount");
    match.StakesAmount = SafeGetInt(members, "Stakes");
    match.MessageCount = SafeGetInt(members, "MessageCount");

    if (match.UniqueId.empty()) return FailParsing("missing unique id");
    if (match.CreatedBy < 1) match.CreatedBy = match.ActivePlayer;
    if (match.CreatedBy < 1)
        return FailParsing("neither active player nor created by was set for match " + match.UniqueId);
    auto players = ReadPlayers(members, "Players");
    if (!players || players->empty()) return FailParsing("no players were present");
    match.Players = std::move(*players);
    if (match.Status.empty()) return FailParsing("no status was set");
    match.WinningPlayers = ReadPlayers(members, "WinningPlayers").value_or(std::vector<std::int64_t>());
    match.DepositedStakes = ReadDeposits(members);
    if (const json::object* stakes = SafeGetDict(members, "MatchStakes")) {
        match.Stakes = ParseMatchStakes(*stakes);
        if (!match.Stakes) logger.Error("Failed to parse stakes");
    }
    const json::array* messages = SafeGetList(members, "ChatMessages");
    for (const json::value& message : messages ? *messages : json::array())
        if (message.is_object())
            match.ChatMessages.push_back({SafeGetString(message.get_object(), "Body"),
                                          SafeGetLong(message.get_object(), "SentOn"),
                                          SafeGetLong(message.get_object(), "SentBy")});
    for (const auto& [key, field] :
         {std::pair("ReadStorageURL", &Match::ReadStorageURL), {"WriteStorageURL", &Match::WriteStorageURL}}) {
        const json::object* url = SafeGetDict(members, key);
        match.*field = url ? ParseStorageUrl(*url, false) : std::nullopt;
        if (!(match.*field)) return FailParsing(fmt::format("no {} was provided", key));
    }
    const json::object* room = SafeGetDict(members, "ChatRoomConfiguration");
    match.ChatRoom = room ? ChatRoomMembership::Parse(*room) : std::nullopt;
    if (!match.ChatRoom) return FailParsing("no chat settings provided");

    if (match.FormatName.empty()) match.FormatName = "Default";
    if (const json::object* rules = SafeGetDict(members, "FormatRules"))
        match.FormatConfiguration = client::FormatConfiguration::Parse(*rules);
    else if (const auto knownFormat = formats.find(match.FormatName); knownFormat != formats.end())
        match.FormatConfiguration = knownFormat->second;
    else
        return FailParsing(
            fmt::format("there is no format configuration {} for match {}", match.FormatName, match.UniqueId));

    if (std::string board = SafeGetString(members, "SerializedGameState"); !board.empty())
        match.Board = std::make_shared<StoredBoard>(std::move(board), match.UniqueId);
    match.PendingTurn = ReadPendingTurn(members);
    match.Mode = match.IsWackyMode()       ? boost::to_lower_copy(match.FormatName)
                 : match.IsFastMatch()     ? "fast"
                 : match.IsFastBotsMatch() ? "fast_bots"
                 : match.IsDuelMatch()     ? "duel"
                 : match.IsStakesMatch()   ? "challenge"
                                           : "normal";
    if (match.IsBotMatch && match.IsInProgress() && !match.IsMyTurn() && match.BotActsOn < 1) {
        logger.Error("Bot failed to pass turn back for some reason, patching up by forcing the turn back to us");
        match.ActivePlayer = myPlayerId;
    }
    return match;
}

bool Match::IsClassicMatch() const {
    return !IsPractice && !IsStakesMatch() && !IsFastMatch() && !IsFastBotsMatch() && !IsDuelMatch() && !IsWackyMode();
}

std::int64_t Match::OpponentId() const {
    const auto found = std::ranges::find_if(Players, [&](std::int64_t player) { return player != MyPlayerId; });
    return found == Players.end() ? -1 : *found;
}

bool Match::WasDraw() const { return Contains(WinningPlayers, 0); }
bool Match::HasWon() const { return Contains(WinningPlayers, MyPlayerId); }

bool Match::HasCurrentPlayerDepositedStakes() const { return IsStakesMatch() && DepositedStakes.contains(MyPlayerId); }

bool Match::HasOpponentDepositedStakes() const {
    return IsStakesMatch() &&
           std::ranges::any_of(DepositedStakes, [&](const auto& deposit) { return deposit.first != MyPlayerId; });
}

std::int64_t Match::EventId() const {
    const auto data = GameMeta.empty() ? std::expected<json::object, std::string>() : ParseJsonObject(GameMeta);
    return data ? SafeGetLong(*data, "eventId") : 0;
}

const MatchOutcome* Match::GetOutcome(std::int64_t winningPlayer) const {
    if (!IsComplete() || !Stakes || WinningPlayers.empty()) return nullptr;
    const auto outcome = Stakes->find(winningPlayer);
    return outcome == Stakes->end() ? nullptr : &outcome->second;
}

std::string Match::ModeStatString() const {
    if (IsWackyMode()) return boost::to_lower_copy(FormatName);
    if (IsFastMatch()) return "lightning";
    if (IsFastBotsMatch()) return "lightning_bots";
    if (IsDuelMatch()) return "duel";
    if (IsPractice) return Mode.starts_with("duels_") ? "duel_" + Mode.substr(6) : boost::to_lower_copy(Mode);
    return IsStakesMatch() ? "challenges" : "classic";
}

std::string Match::GetLeagueActionKey() const {
    if (LocalType == game::LocalMatchType::DuelsJourney) return "WinDuelJourney";
    if (IsWackyMode()) return "WinMatchWacky";
    return fmt::format("Win{}{}{}Match{}{}{}", IsPractice ? "Practice" : "", Difficulty,
                       IsStakesMatch() ? "Stakes" : "", IsFastMatch() || IsFastBotsMatch() ? "Fast" : "",
                       IsDuelMatch() ? "Duel" : "", IsStakesMatch() ? std::to_string(StakesAmount) : "");
}

int Match::SecondsTillExpires(platform::Time now) const {
    if (!CanBeExpired || TurnCount < 1 || Players.size() < 2 || IsComplete()) return std::numeric_limits<int>::max();
    const std::int64_t expiryTime = ExpiresOn > 0 ? ExpiresOn : LastMoveOn + FormatConfiguration.ExpirySeconds;
    return int(expiryTime - std::int64_t(platform::ToUnixTime(now)));
}

bool IsAtLeastAsNew(const Match& received, const Match& known) {
    const auto progressOf = [](const Match& match) {
        const int stage = match.IsComplete() ? 2 : match.IsInProgress() ? 1 : 0;
        return std::tuple(match.TurnCount, stage, match.LastMoveOn, match.MessageCount, match.DepositedStakes.size());
    };
    return progressOf(received) >= progressOf(known);
}

} // namespace client
