#pragma once

namespace game {

class Player;

/// What becomes of a list or map of the player's record: in years of play, and when his game goes on with another
/// account. Each has its row in OldRecords.cpp.
struct GrowingField {
    std::string_view name; ///< "Player.wallet"; a message alone, such as "Grant", stands for all that is in it
    const char* staysSmall;
    void (*forget)(Player&) = nullptr; ///< what is too much of it; null: it stays small by itself
    /// For what the service keeps by account, such as prizes: `soFar` is the game that the account has had until now,
    /// and knows what of it was told and paid. Null: it is the game's, and goes on in it.
    void (*takeOver)(Player& game, const Player& soFar) = nullptr;
};
std::span<const GrowingField> GrowingFields();

/// Who plays for years would send megabytes each time he is saved. Once per start and day, so that no command has to
/// count.
void ForgetOldRecords(Player& player);

/// The game goes on with an account that has had another one.
void TakeOverFromAccount(Player& game, const Player& soFar);

} // namespace game
