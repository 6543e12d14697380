#include "match/turn/LocalTurnState.h"

#include "app/util/GameFile.h"
#include "app/util/Json.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"

namespace client {

namespace {

const platform::Log turnLog("client.LocalTurnState");

/// A member of LocalTurnState, and its key in the saved JSON file.
template <class T> struct JsonField {
    const char* key;
    T LocalTurnState::* field;
};
constexpr JsonField<bool> flags[] = {
    {"HasSeenIntro", &LocalTurnState::HasSeenTurnIntro},
    {"HasCountedMatch", &LocalTurnState::HasCountedMatch},
    {"HasUsedReveal", &LocalTurnState::HasUsedReveal},
    {"HasUsedTimeExtend", &LocalTurnState::HasUsedTimeExtend},
    {"HasUsedSwap", &LocalTurnState::HasUsedSwap},
    {"HasUsedSuperSwap", &LocalTurnState::HasUsedSuperSwap},
    {"HasDoneFreeTimeExtend", &LocalTurnState::HasDoneFreeTimeExtend},
    {"DidRVTurnExtend", &LocalTurnState::DidRVTurnExtend},
    {"DidGratisTurnExtend", &LocalTurnState::DidGratisTurnExtend},
    {"DidCoinTurnExtend", &LocalTurnState::DidCoinTurnExtend},
    {"DidPowerUpTurnExtend", &LocalTurnState::DidPowerUpTurnExtend},
    {"SuperSwapInProgress", &LocalTurnState::SuperSwapInProgress},
    {"SentEmoji", &LocalTurnState::SentEmoji},
};
constexpr JsonField<int> numbers[] = {
    {"TurnNumber", &LocalTurnState::TurnNumber},
    {"PowerUpTurnExtendCount", &LocalTurnState::PowerUpTurnExtendCount},
    {"StartTurnTimeOverride", &LocalTurnState::StartTurnTimeOverride},
};

LocallyPlacedLetter ParseLetter(const json::object& letter) {
    return {.Letter = SafeGetString(letter, "Letter"),
            .InTray = SafeGetBool(letter, "InTray"),
            .InTrash = SafeGetBool(letter, "InTrash"),
            .TrayIndex = SafeGetInt(letter, "TrayIndex"),
            .BagIndex = SafeGetInt(letter, "BagIndex"),
            .Row = SafeGetInt(letter, "Row"),
            .Col = SafeGetInt(letter, "Col")};
}

LocallyRevealedLetter ParseRevealed(const json::object& letter) {
    return {SafeGetString(letter, "Letter"), SafeGetInt(letter, "Row"), SafeGetInt(letter, "Col"),
            SafeGetBool(letter, "FullReveal")};
}

template <class T>
bool ParseList(const json::object& turn, const char* key, T (*parse)(const json::object&), std::vector<T>& list) {
    const auto* found = SafeGetList(turn, key);
    if (!found) return false;
    for (const auto& element : *found) {
        if (!element.is_object()) return false;
        list.push_back(parse(element.get_object()));
    }
    return true;
}

json::array ToJsonList(const std::vector<LocallyRevealedLetter>& letters) {
    json::array list;
    for (const auto& letter : letters)
        list.push_back(
            {{"Letter", letter.Letter}, {"Row", letter.Row}, {"Col", letter.Col}, {"FullReveal", letter.FullReveal}});
    return list;
}

} // namespace

LocalTurnState LocalTurnState::Init(const Match& match) {
    LocalTurnState turn;
    turn.MatchId = match.UniqueId;
    turn.TurnNumber = match.TurnCount;
    return turn;
}

std::optional<std::filesystem::path> LocalTurnState::GetSavePath(const Match& match) {
    const std::string name = match.UniqueId + match.Level + ".json";
    if (name.contains('/')) return {}; // prevents path traversal, since the level's name comes from the opponent
    return platform::PathInside(platform::Devices::Get().store.Folder(), name);
}

std::expected<LocalTurnState, std::string> LocalTurnState::Parse(std::string_view text) {
    const auto json = ParseJsonObject(text);
    if (!json) return std::unexpected(json.error());
    LocalTurnState turn;
    turn.MatchId = SafeGetString(*json, "MatchId");
    turn.TimeRemaining = SafeGetFloat(*json, "TimeRemaining");
    turn.TimeTaken = SafeGetFloat(*json, "TimeTaken");
    turn.SuperSwapChosenLetter = SafeGetString(*json, "SuperSwapChosenLetter");
    for (const auto& flag : flags) turn.*flag.field = SafeGetBool(*json, flag.key);
    for (const auto& number : numbers) turn.*number.field = SafeGetInt(*json, number.key);
    if (!ParseList(*json, "Letters", ParseLetter, turn.LocalLetters))
        return std::unexpected("invalid or missing letters");
    if (std::string board = SafeGetString(*json, "Board"); !board.empty())
        turn.Board = std::make_shared<StoredBoard>(std::move(board), turn.MatchId);
    if (const json::array* replaced = SafeGetList(*json, "ReplacedLetters"))
        for (const json::value& letters : *replaced)
            if (letters.is_string()) turn.ReplacedLetters.emplace_back(letters.get_string());
    ParseList(*json, "RevealedLetters", ParseRevealed, turn.RevealedLetters);
    ParseList(*json, "IncorrectLetters", ParseRevealed, turn.IncorrectLetters);
    return turn;
}

std::optional<LocalTurnState> LocalTurnState::Load(const Match& match) {
    const auto path = GetSavePath(match);
    if (!path || !ExistsWithLength(*path)) return std::nullopt;
    const auto text = ReadAllText(*path);
    auto turn = text ? Parse(*text) : std::unexpected(text.error());
    if (!turn) {
        turnLog.Error("Failed to parse local turn state {}", turn.error());
        return std::nullopt;
    }
    if (turn->TurnNumber != match.TurnCount) return std::nullopt; // the file is from an earlier turn
    turn->MatchId = match.UniqueId;
    return std::move(*turn);
}

std::string LocalTurnState::ToJson() const {
    json::object turn{{"MatchId", MatchId},
                      {"TimeRemaining", TimeRemaining},
                      {"TimeTaken", TimeTaken},
                      {"SuperSwapChosenLetter", SuperSwapChosenLetter}};
    if (Board) turn["Board"] = Board->Serialized();
    if (Board) turn["ReplacedLetters"] = json::array(ReplacedLetters.begin(), ReplacedLetters.end());
    for (const auto& flag : flags) turn[flag.key] = this->*flag.field;
    for (const auto& number : numbers) turn[number.key] = this->*number.field;
    json::array letters;
    for (const auto& letter : LocalLetters)
        letters.push_back({{"Letter", letter.Letter},
                           {"InTray", letter.InTray},
                           {"TrayIndex", letter.TrayIndex},
                           {"InTrash", letter.InTrash},
                           {"BagIndex", letter.BagIndex},
                           {"Row", letter.Row},
                           {"Col", letter.Col}});
    turn["Letters"] = std::move(letters);
    turn["RevealedLetters"] = ToJsonList(RevealedLetters);
    turn["IncorrectLetters"] = ToJsonList(IncorrectLetters);
    return json::serialize(turn);
}

void LocalTurnState::Save(const Match& match) const {
    LocalTurnState current = *this;
    current.MatchId = match.UniqueId;
    current.TurnNumber = match.TurnCount;
    const auto path = GetSavePath(match);
    // Runs for every letter that is placed, so it must not wait for the disk.
    const int error = path ? platform::ReplaceFileQuickly(*path, current.ToJson()) : EINVAL;
    if (error) turnLog.Error("The turn of match {} cannot be saved: {}", match.UniqueId, std::strerror(error));
}

void LocalTurnState::Remove(const Match& match) {
    std::error_code error;
    if (const auto path = GetSavePath(match)) std::filesystem::remove(*path, error);
    if (error) turnLog.Error("The turn of match {} cannot be removed: {}", match.UniqueId, error.message());
}

game::SavedTurnFacts LocalTurnState::Facts() const {
    game::SavedTurnFacts facts{.matchId = MatchId, .turnNumber = TurnNumber};
    for (const auto& letter : LocalLetters) facts.letters.push_back({letter.Letter, letter.InTray, letter.TrayIndex});
    return facts;
}

} // namespace client
