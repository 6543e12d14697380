#include "match/flow/TurnUnderWay.h"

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

template <class T> struct Entry {
    const char* key;
    T TurnNews::* field;
};
constexpr Entry<int> numbers[] = {{"Points", &TurnNews::Points},
                                  {"BonusCells", &TurnNews::BonusCells},
                                  {"SeasonalTiles", &TurnNews::SeasonalTiles},
                                  {"WrongLetters", &TurnNews::WrongLetters},
                                  {"Seconds", &TurnNews::Seconds}};
constexpr Entry<bool> answers[] = {{"IsPerfect", &TurnNews::IsPerfect},
                                   {"CouldBePerfect", &TurnNews::CouldBePerfect},
                                   {"IsCounted", &TurnNews::IsCounted}};
constexpr Entry<std::vector<std::string>> lists[] = {{"Letters", &TurnNews::Letters},
                                                     {"PowerUps", &TurnNews::PowerUps}};

/// By match and turn: he may play on while the last turn is still on its way, or seems to have failed.
json::object ReadNotes(const std::filesystem::path& path) {
    return ParseJsonObject(ReadAllText(path).value_or("{}")).value_or(json::object());
}
std::string KeyOf(const Match& match) { return fmt::format("{}/{}", match.UniqueId, match.TurnCount); }
std::filesystem::path NotesPath() { return platform::Devices::Get().store.Folder() / "TurnsUnderWay.json"; }

void Change(const std::string& turn, std::optional<json::object> note) {
    json::object notes = ReadNotes(NotesPath());
    note ? void(notes[turn] = std::move(*note)) : void(notes.erase(turn));
    if (const int error = platform::ReplaceFileQuickly(NotesPath(), json::serialize(notes)))
        logger.Error("The turn {} cannot be noted: {}", turn, std::strerror(error));
}

std::string ToText(const google::protobuf::Message& message) {
    std::string text;
    (void)google::protobuf::util::MessageToJsonString(message, &text);
    return text;
}
void FromText(std::string_view text, google::protobuf::Message& message) {
    (void)google::protobuf::util::JsonStringToMessage(text, &message);
}

/// The player's flag: the last one that was counted, so that none counts twice when the program ends before its note.
constexpr auto lastCounted = "last_turn_counted";
int NumberOf(const std::string& turn) { return int(std::hash<std::string>()(turn) & 0x7fffffff); }

const game::QuibbletGameState* BoardOf(const Match& match) { return match.Board ? match.Board->State() : nullptr; }

/// The match may have gone on without it: he may have ended it elsewhere, or the other one has.
bool HasArrived(const json::object& note, const Match& match) {
    const auto* board = BoardOf(match);
    const int place = SafeGetInt(note, "Place", -1);
    if (!board || place < 0) return match.TurnCount > SafeGetInt(note, "Turn");
    return place < board->history_size() && board->history(place).player_id() == match.MyPlayerId &&
           board->history(place).total_score() == SafeGetInt(note, "Points");
}

TurnUnderWay Read(const json::object& note, const Match& match) {
    TurnUnderWay turn{.News = {.Match = match, .OpponentId = SafeGetLong(note, "OpponentId")}};
    turn.News.Match.TurnCount = SafeGetInt(note, "Turn");
    for (const auto& [key, field] : numbers) turn.News.*field = SafeGetInt(note, key);
    for (const auto& [key, field] : answers) turn.News.*field = SafeGetBool(note, key);
    const auto texts = [&](const char* key) {
        return SafeGetStringList(note, key, {}, false).value_or(std::vector<std::string>());
    };
    for (const auto& [key, field] : lists) turn.News.*field = texts(key);
    for (const std::string& word : texts("Words")) FromText(word, turn.News.Words.emplace_back());
    FromText(SafeGetString(note, "Taken"), turn.Taken);
    return turn;
}

} // namespace

void TurnUnderWay::Note() const {
    const auto* before = BoardOf(News.Match);
    json::object note{{"Turn", News.Match.TurnCount},
                      {"Place", before ? before->history_size() : -1}, // in the history
                      {"OpponentId", News.OpponentId},
                      {"Taken", ToText(Taken)}};
    for (const auto& [key, field] : numbers) note[key] = News.*field;
    for (const auto& [key, field] : answers) note[key] = News.*field;
    for (const auto& [key, field] : lists) note[key] = json::value_from(News.*field);
    json::array words;
    for (const auto& word : News.Words) words.emplace_back(ToText(word));
    note["Words"] = std::move(words);
    Change(KeyOf(News.Match), std::move(note));
}

static platform::Errand<void> ForgetOnceSaved(std::string turn) {
    if (co_await WhenSaved()) Change(turn, std::nullopt);
}

void TurnUnderWay::Count() const {
    std::vector<game::PlayerCommand> commands{Taken};
    if (!News.Match.IsPractice)
        commands.push_back(game::CreateSetFlagCommand(lastCounted, NumberOf(KeyOf(News.Match))));
    WrapErrors(EnqueueTogether(std::move(commands)));
    TellFeatures(News);
    game::FeatureHooks::UpdateProfileMeta();
    if (!News.Match.IsPractice) WrapErrors(ForgetOnceSaved(KeyOf(News.Match)));
}

platform::Errand<void> TurnUnderWay::CountThoseThatArrived() {
    if (!OnlineMatches() || !GameState::Player) co_return;
    const json::object notes = ReadNotes(NotesPath());
    const int counted = game::GetFlag(*GameState::Player, lastCounted, 0);
    for (const auto& [key, note] : notes) {
        const std::string turn(key);
        const Match* match = OnlineMatches()->Service().Find(turn.substr(0, turn.find('/')));
        const bool isNew = NumberOf(turn) != counted;
        if (!isNew || !match || !note.is_object() || !HasArrived(note.get_object(), *match)) {
            Change(turn, std::nullopt);
            continue;
        }
        Read(note.get_object(), *match).Count();
        // The flag tells of one only, so this one is forgotten before the next is counted.
        if (!co_await WhenSaved() || !OnlineMatches()) co_return;
        Change(turn, std::nullopt);
    }
}

} // namespace client
