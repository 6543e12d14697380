#pragma once

namespace game {

class Player;

/// Describes how a list or map of the player's record is kept small, and how it changes when the save moves to another
/// account. Each has its row in OldRecords.cpp.
struct GrowingField {
    std::string_view name; ///< "Player.wallet"; the name of a message alone, such as "Grant", stands for all its fields
    const char* whyBounded;
    void (*trim)(Player&) = nullptr; ///< removes old entries; null if the field stays small by itself
    /// For data that the service keeps by account, such as prizes: adopts what the account's previous save,
    /// `previousSave`, knows of it. Null if the data stays with the save.
    void (*adoptAccountData)(Player& game, const Player& previousSave) = nullptr;
};
std::span<const GrowingField> GrowingFields();

/// Removes old entries, which would grow to megabytes over the years. Runs at start-up and once a day, so that commands
/// need not limit their lists.
void TrimRecord(Player& player);

/// Adapts a save that moves to an account with a save of its own.
void AdoptAccountData(Player& game, const Player& previousSave);

} // namespace game
