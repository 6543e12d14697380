#include "match/flow/UnconfirmedTurn.h"

#include "app/GameState.h"
#include "app/util/GameFile.h"
#include "app/util/Json.h"
#include "match/flow/TurnEndHooks.h"
#include "match/lifecycle/GameMatchManager.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"

namespace client {

namespace {

/// Calls `visit` with the name and the value of each saved field: all fields except the match. If a field is added to
/// the structure, this does not compile until the field is added here too.
template <class Summary> void ForEachField(Summary& summary, const auto& visit) {
    auto& [match, opponentId, points, bonusCells, seasonalTiles, letters, wrongLetters, words, isPerfect,
           couldBePerfect, powerUps, seconds, isCounted] = summary;
    visit("OpponentId", opponentId);
    visit("Points", points);
    visit("BonusCells", bonusCells);
    visit("SeasonalTiles", seasonalTiles);
    visit("Letters", letters);
    visit("WrongLetters", wrongLetters);
    visit("Words", words);
    visit("IsPerfect", isPerfect);
    visit("CouldBePerfect", couldBePerfect);
    visit("PowerUps", powerUps);
    visit("Seconds", seconds);
    visit("IsCounted", isCounted);
}

/// Returns the turns that SaveNote has stored because the service has not confirmed them yet. The keys name the match
/// and the turn. There can be several, since the player may continue while a turn is still being sent.
json::object ReadNotes(const std::filesystem::path& path) {
    return ParseJsonObject(ReadAllText(path).value_or("{}")).value_or(json::object());
}
std::string NoteKeyOf(const Match& match) { return fmt::format("{}/{}", match.UniqueId, match.TurnCount); }
std::filesystem::path NotesPath() { return platform::Devices::Get().store.Folder() / "TurnsUnderWay.json"; }

void UpdateNote(const std::string& turn, std::optional<json::object> note) {
    json::object notes = ReadNotes(NotesPath());
    note ? void(notes[turn] = std::move(*note)) : void(notes.erase(turn));
    if (const int error = platform::ReplaceFileQuickly(NotesPath(), json::serialize(notes)))
        logger.Error("Failed to save the unconfirmed turn {}: {}", turn, std::strerror(error));
}

std::string ToText(const google::protobuf::Message& message) {
    std::string text;
    (void)google::protobuf::util::MessageToJsonString(message, &text);
    return text;
}
void FromText(std::string_view text, google::protobuf::Message& message) {
    (void)google::protobuf::util::JsonStringToMessage(text, &message);
}

json::value ToJsonValue(const auto& value) { return json::value_from(value); }
json::value ToJsonValue(const std::vector<game::QuibbletHint>& words) {
    json::array texts;
    for (const auto& word : words) texts.emplace_back(ToText(word));
    return texts;
}

using Texts = std::vector<std::string>;
void ReadField(const json::object& note, const char* key, int& value) { value = SafeGetInt(note, key); }
void ReadField(const json::object& note, const char* key, std::int64_t& value) { value = SafeGetLong(note, key); }
void ReadField(const json::object& note, const char* key, bool& value) { value = SafeGetBool(note, key); }
void ReadField(const json::object& note, const char* key, Texts& value) {
    value = SafeGetStringList(note, key, {}, false).value_or(Texts());
}
void ReadField(const json::object& note, const char* key, std::vector<game::QuibbletHint>& words) {
    Texts texts;
    ReadField(note, key, texts);
    for (const std::string& text : texts) FromText(text, words.emplace_back());
}

/// Name of the player's flag that stores a hash of the last counted turn. The flag keeps a turn from being counted
/// twice if the game closes before the turn's note is deleted from the disk.
constexpr auto lastCountedFlag = "last_turn_counted";
int HashOf(const std::string& turnKey) { return int(std::hash<std::string>()(turnKey) & 0x7fffffff); }

/// For each turn that the player has given up sending: a listener for updates of the match. The service may still
/// receive the turn late. When an update contains the turn, the listener counts it.
std::map<std::string, std::shared_ptr<platform::Object>> abandonedTurns;

const game::QuibbletGameState* BoardOf(const Match& match) { return match.Board ? match.Board->State() : nullptr; }

/// Whether the match contains the turn that `note` describes. If the board is not loaded, checks only whether the match
/// has more turns than before.
bool HasArrived(const json::object& note, const Match& match) {
    const auto* board = BoardOf(match);
    const int index = SafeGetInt(note, "Place", -1);
    if (!board || index < 0) return match.TurnCount > SafeGetInt(note, "Turn");
    return index < board->history_size() && board->history(index).player_id() == match.MyPlayerId &&
           board->history(index).total_score() == SafeGetInt(note, "Points");
}

UnconfirmedTurn ParseNote(const json::object& note, const Match& match) {
    UnconfirmedTurn turn{.Summary = {.Match = match}};
    turn.Summary.Match.TurnCount = SafeGetInt(note, "Turn");
    ForEachField(turn.Summary, [&](const char* key, auto& value) { ReadField(note, key, value); });
    FromText(SafeGetString(note, "Taken"), turn.RecordCommand);
    return turn;
}

} // namespace

void UnconfirmedTurn::SaveNote() const {
    abandonedTurns.erase(NoteKeyOf(Summary.Match));
    const auto* boardBefore = BoardOf(Summary.Match);
    json::object note{{"Turn", Summary.Match.TurnCount},
                      {"Place", boardBefore ? boardBefore->history_size() : -1}, // history index; -1 if unknown
                      {"Taken", ToText(RecordCommand)}};
    ForEachField(Summary, [&](const char* key, const auto& value) { note[key] = ToJsonValue(value); });
    UpdateNote(NoteKeyOf(Summary.Match), std::move(note));
}

static platform::DetachedTask<void> DeleteNoteOnceSaved(std::string turnKey) {
    if (co_await WhenSaved()) UpdateNote(turnKey, std::nullopt);
}

void UnconfirmedTurn::Count() const {
    const std::string key = NoteKeyOf(Summary.Match);
    std::vector<game::PlayerCommand> commands{RecordCommand};
    if (!Summary.Match.IsPractice) {
        // If the turn was sent twice, the service may confirm it twice. It is counted only once.
        if (game::GetFlag(*GameState::Player, lastCountedFlag, 0) == HashOf(key))
            return WrapErrors(DeleteNoteOnceSaved(key));
        commands.push_back(game::CreateSetFlagCommand(lastCountedFlag, HashOf(key)));
    }
    WrapErrors(EnqueueTogether(std::move(commands)));
    NotifyFeatures(Summary);
    game::FeatureHooks::UpdateProfileMeta();
    if (!Summary.Match.IsPractice) WrapErrors(DeleteNoteOnceSaved(key));
}

void UnconfirmedTurn::CountIfItArrives() const {
    if (!OnlineMatches()) return;
    const auto& listener = abandonedTurns[NoteKeyOf(Summary.Match)] = std::make_shared<platform::Object>();
    OnlineMatches()->OnMatchUpdated.Add(*listener, [turn = *this](const Match& match) {
        if (match.UniqueId != turn.Summary.Match.UniqueId || match.TurnCount <= turn.Summary.Match.TurnCount) return;
        const std::string key = NoteKeyOf(turn.Summary.Match);
        abandonedTurns.erase(key);
        const json::object notes = ReadNotes(NotesPath());
        const json::value* note = notes.if_contains(key);
        if (note && note->is_object() && HasArrived(note->get_object(), match)) turn.Count();
    });
}

platform::DetachedTask<void> UnconfirmedTurn::CountArrivedTurns() {
    abandonedTurns.clear();
    if (!OnlineMatches() || !GameState::Player) co_return;
    const json::object notes = ReadNotes(NotesPath());
    const int lastCountedHash = game::GetFlag(*GameState::Player, lastCountedFlag, 0);
    for (const auto& [key, note] : notes) {
        const std::string turnKey(key);
        const Match* match = OnlineMatches()->Service().Find(turnKey.substr(0, turnKey.find('/')));
        const bool isNew = HashOf(turnKey) != lastCountedHash;
        if (!isNew || !match || !note.is_object() || !HasArrived(note.get_object(), *match)) {
            UpdateNote(turnKey, std::nullopt);
            continue;
        }
        ParseNote(note.get_object(), *match).Count();
        // This turn's note must be deleted before the next turn is counted. Otherwise this turn could be counted twice,
        // since `lastCountedFlag` stores only the last counted turn.
        if (!co_await WhenSaved() || !OnlineMatches()) co_return;
        UpdateNote(turnKey, std::nullopt);
    }
}

} // namespace client
