/*
 * Makes a QR code as large as its image on the screen, reads it back to learn where its corners
 * lie, and switches the image on or off with its optional border and background. Even a forced
 * Show does nothing before GenerateBarcode has been called.
 */
#include "sightframe/networking/helpers/BarcodeDisplay.h"

#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "sightframe/markers/MarkerParser.h"

namespace Sightframe {

std::optional<MarkerGenerationResult> BarcodeDisplay::GenerateBarcode(const MarkerMetadata& metadata,
                                                                      bool showAfterGenerating) {
    _generatedCode = true;
    const Rect area = _image->Transform().WorldArea();
    const glm::ivec2 size(area.Size());
    Center = area.Center();
    MarkerGenerationResult made = QrMarkerGenerator::GenerateBarcode(metadata, size.x, size.y);
    // Decoding proves that the code can be read, and yields the corners. With fewer than four, the
    // old texture stays.
    const auto found = QrBarcodeParser().Decode(made.RawPixels);
    if (!found || found->DetectedPoints.size() < Points.size()) {
        Log::Error("Error trying to generate barcode texture.");
        return {};
    }
    const glm::vec2 origin = Center - glm::vec2(size / 2);
    for (size_t i = 0; i < Points.size(); ++i) {
        const glm::vec2 point = found->DetectedPoints[i];
        // This flips the y axis: in a code 300 pixels high, a point at 20 lands 280 above the
        // origin.
        Points[i] = origin + glm::vec2(point.x, static_cast<float>(size.y) - point.y);
    }
    _image->SetTexture(std::make_shared<Texture>(made.RawPixels, Texture::Filter::Flat));
    if (showAfterGenerating) Show();
    return made;
}

void BarcodeDisplay::Show(bool force) {
    if (!_generatedCode) return Log::Error("Must generate the barcode before showing.");
    if (_isShowing && !force) return;
    Log::Info("Show BarcodeDisplay");
    Switch(true);
}
// OnCreate forces this because the flag starts as false, whatever state the images are in.
void BarcodeDisplay::Hide(bool force) {
    if (!_isShowing && !force) return;
    Log::Info("Hide BarcodeDisplay");
    Switch(false);
}
void BarcodeDisplay::Switch(bool on) {
    _isShowing = on;
    _image->SetEnabled(on);
    if (_borderImage) _borderImage->SetEnabled(on);
    if (_backgroundImage) _backgroundImage->SetEnabled(on);
}

}  // namespace Sightframe
