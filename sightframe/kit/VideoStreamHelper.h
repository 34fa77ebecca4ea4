#pragma once

#include "sightframe/kit/ImageBuffer.h"

// How pictures are packed for the way to other devices. All numbers have their lowest byte first; what a
// packet says is held against the bytes that are there.
namespace Sightframe::VideoStreamHelper {

using Planes = ImageBuffer::Planes;
using CompressedImage = ImageBuffer::CompressedImage;

// Any planes, each with its sizes. None for no planes.
std::optional<CompressedImage> PackForTransferring(const Planes& planes);
Planes UnpackForTransferring(const CompressedImage& image);

// The two planes of a camera, one size for both.
CompressedImage PackForVideo(const Planes& planes);
Planes DecompressForVideo(const CompressedImage& image);

}  // namespace Sightframe::VideoStreamHelper
