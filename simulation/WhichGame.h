#pragma once

namespace client {

/// What this device knows of its own game and of the one that the service holds.
struct TwoGames {
    bool isAllThere = false;     ///< what he did here is in the other one as well
    bool isAllHere = false;      ///< what he did there is in this one as well
    bool hasGoneOnHere = false;  ///< since this device last heard what the service holds
    bool isSetBack = false;      ///< the service holds an older save than it did, perhaps played on from there
    bool isSomeOnlyHere = false; ///< of what he did, and he has never left this game for the other one
};

enum class GoesOn { Here, There, AsHeSays };

struct WhichGame {
    const char* when;
    bool TwoGames::* holds; ///< null: always
    GoesOn goesOn;
};

/// The first row that holds decides.
constexpr WhichGame whichGame[] = {
    {"he has gone on elsewhere from here", &TwoGames::isAllThere, GoesOn::There},
    {"he has gone on here from there", &TwoGames::isAllHere, GoesOn::Here},
    {"he has gone on in both", &TwoGames::hasGoneOnHere, GoesOn::AsHeSays},
    {"the service has lost some of it", &TwoGames::isSetBack, GoesOn::AsHeSays},
    {"they have grown apart, though each was sent", &TwoGames::isSomeOnlyHere, GoesOn::AsHeSays},
    {"only the other one has changed", nullptr, GoesOn::There},
};

constexpr GoesOn Decide(const TwoGames& games) {
    const WhichGame* row = whichGame;
    while (row->holds && !(games.*row->holds)) ++row;
    return row->goesOn;
}

} // namespace client
