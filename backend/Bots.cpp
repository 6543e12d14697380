#include "backend/Bots.h"

namespace backend {

namespace {

struct Bot {
    const char *name, *avatar;
    int level;
};

constexpr Id firstBotId = 101;
constexpr Bot bots[] = {
    {"Marigold", "Fox", 4},  {"Otto", "Bear", 7},      {"Juniper", "Owl", 12},   {"Pavel", "Panda", 9},
    {"Saffron", "Cat", 15},  {"Hazel", "Rabbit", 6},   {"Milo", "Panda", 18},    {"Wren", "Owl", 22},
    {"Bruno", "Bear", 11},   {"Clementine", "Fox", 8}, {"Felix", "Cat", 25},     {"Ivy", "Frog", 5},
    {"Casper", "Cat", 14},   {"Tilda", "Rabbit", 19},  {"Nikita", "Panda", 10},  {"Rosalind", "Owl", 31},
    {"Barnaby", "Frog", 13}, {"Lotte", "Cat", 7},      {"Quentin", "Fox", 27},   {"Svetlana", "Bear", 16},
    {"Theo", "Bear", 20},    {"Mabel", "Rabbit", 9},   {"Anselm", "Owl", 35},    {"Pippa", "Frog", 6},
    {"Yuri", "Bear", 23},    {"Beatrix", "Cat", 17},   {"Leopold", "Panda", 12}, {"Nell", "Fox", 8},
    {"Orlando", "Frog", 29}, {"Zinnia", "Rabbit", 21}};

/// Number of computer players. All of them can join teams. Only the first ones, one for each entry of `bots`, take part
/// in matches, leagues and events.
constexpr Int totalBots = 300;

} // namespace

void AddBots(Database& data) {
    Database::Transaction transaction(data);
    for (Int number = 0; number < totalBots; ++number) {
        const Bot& bot = bots[std::size_t(number) % std::size(bots)];
        const Int round = number / Int(std::size(bots));
        const Bot& avatarBot = bots[std::size_t(number + round * 7) % std::size(bots)];
        data.Run("INSERT OR IGNORE INTO player (id, app, name, avatar, country, level, progression) "
                 "VALUES (?, 0, ?, ?, 'BOT', ?, ?)",
                 firstBotId + number, round ? fmt::format("{}{}", bot.name, 13 + round * 8) : std::string(bot.name),
                 fmt::format("Avatar:{}", avatarBot.avatar), avatarBot.level, avatarBot.level);
    }
    transaction.Commit();
}

std::vector<Id> CompetingBots() {
    std::vector<Id> players(std::size(bots));
    std::iota(players.begin(), players.end(), firstBotId);
    return players;
}

bool IsBot(Id player) { return player >= firstBotId && player < firstBotId + totalBots; }

} // namespace backend
