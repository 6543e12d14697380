// Helpers to place and query nodes. Much is on platform::Node itself: Children, Path, Root, Size.
#pragma once

#include "platform/draw/Image.h"

namespace client {

/// Moves a node below `parent` without scale: centred, or stretched over the parent if `setOffsets` is set. Its
/// rotation stays.
void SetParent(platform::Node& node, platform::Node& parent, bool setOffsets);
/// Centres a node in the parent and scales it to fit.
void SetParentScaleToFit(platform::Node& node, platform::Node& parent);
void SetPosX(platform::Node& node, float x);
void SetPosY(platform::Node& node, float y);

/// Makes the image as large as fits into the parent, with the texture's aspect ratio. The padding is a share of the
/// parent's size.
platform::Vec2 SizeToParent(platform::TextureImage& image, float padding = 0);

/// Destroys the children at the end of the frame.
void DestroyAllChildren(platform::Node& parent);
/// Destroys the children immediately, before a list is filled again.
void DestroyImmediateAllChildren(const platform::Ref<platform::Node>& parent);

/// Returns the ancestor just below the root, or the node itself if there is none.
platform::Node& GetPenultimateRootSceneObject(platform::Node& node);
/// Whether a touch at the node's position would reach the node. Blur panels are ignored.
bool IsSceneObjectOnTop(const platform::Ref<platform::Node>& target);

/// Formats a clue for display: in capitals, with soft hyphens.
std::string PrepareHint(std::string text);
/// Formats a rank, counted from 1: "#3". Returns a dash for players without a rank.
std::string FormatRank(int place);
/// Returns the localised name of a journey's boss from the English name in content and messages.
std::string BossName(const std::string& name);

} // namespace client
