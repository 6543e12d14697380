// Functions that place, query and destroy nodes, and functions that format texts for display. platform::Node itself has
// more, such as Children, Path, Root and Size.
#pragma once

#include "platform/draw/Image.h"

namespace client {

/// Moves the node into `parent` and centres it there. With `setOffsets`, stretches the node over the whole parent
/// instead.
void SetParent(platform::Node& node, platform::Node& parent, bool setOffsets);
/// Moves the node into `parent`, centres it there and scales it to fit.
void SetParentScaleToFit(platform::Node& node, platform::Node& parent);
void SetPosX(platform::Node& node, float x);
void SetPosY(platform::Node& node, float y);

/// Resizes the image to fit into its parent, and keeps the texture's aspect ratio. `padding` is the fraction of the
/// parent's size that stays free.
platform::Vec2 SizeToParent(platform::TextureImage& image, float padding = 0);

/// Destroys the children before the next frame is drawn.
void DestroyAllChildren(platform::Node& parent);
/// Destroys the children immediately. Use it before new children are added to a list.
void DestroyImmediateAllChildren(const platform::Ref<platform::Node>& parent);

/// Returns the ancestor that is a direct child of the node's root. Returns the node itself if it is the root or a
/// direct child of the root.
platform::Node& GetPenultimateRootSceneObject(platform::Node& node);
/// Whether a touch at the node's position would reach the node. Blur panels are ignored.
bool IsSceneObjectOnTop(const platform::Ref<platform::Node>& target);

/// Formats a crossword clue for display: in capitals, with soft hyphens.
std::string PrepareHint(std::string text);
/// Formats a rank, counted from 1: "#3". Returns a dash for players without a rank.
std::string FormatRank(int place);
/// Returns the localised name of a boss in a journey. `name` is the English name that content and messages use.
std::string BossName(const std::string& name);

} // namespace client
