/*
 * Draws icons from short texts of shapes kept in a table. Icon::Draw has Read split the text into
 * steps once, then walks all steps for each pixel, with Distance telling how far the pixel's
 * centre lies from a shape's edge, below zero inside. The distances are merged in the order of the
 * text, and the merged one becomes coverage with a soft edge. A colour lays down what was gathered
 * so far and starts a new layer above it. Texts must keep the form that Read expects: one space
 * between words, and a shape's name before its numbers.
 */
#include "engine/paint/Icons.h"

#include "engine/render/Color.h"

#include <charconv>

namespace Engine {

namespace {

// Banners hang in the colour of their faction.
#define BANNERS(pattern, shapes)                                                                             \
    {"banner" pattern "Red", "#BF0000 " BANNER shapes}, {"banner" pattern "Blue", "#0C66D3 " BANNER shapes}, \
    {                                                                                                        \
        "banner" pattern "Yellow", "#FFAD1D " BANNER shapes                                                  \
    }
// It ends in a number without a space, so shapes that BANNERS puts behind it must begin with one.
// Without it "20.8" and "#FFFFFF" would join into a single word, which is read as the number 20.8,
// and the colour would be lost.
#define BANNER "fill 0.8 5.4 3.2 18.6 3.2 18.6 20.8 12 16.8 5.4 20.8"

// Pieces of a long text are joined with nothing between them, so a space has to stand at each
// seam. An icon with colours must begin with one: IsColored looks at the first character only, and
// Draw would otherwise keep a single byte a pixel. Shapes may reach beyond the grid. In "person"
// the body is a box from 13.8 down to 27.8, and the box cut from it starts at 21, which leaves
// rounded shoulders above a flat lower edge.
constexpr Icon kIcons[] = {
    {"close", "line 3 6 6 18 18 line 3 18 6 6 18"},
    {"back", "line 3 15 5 8 12 15 19"},
    {"check", "line 3.2 5 12.5 10 17.5 19 7"},
    {"plus", "line 3.2 12 5 12 19 line 3.2 5 12 19 12"},
    {"minus", "line 3.2 5 12 19 12"},
    {"settings",
     "disc 12 12 7.2 line 4 12 3.5 12 20.5 line 4 3.5 12 20.5 12 line 4 6 6 18 18 line 4 18 6 6 18 cut disc "
     "12 12 3.2"},
    {"menu", "line 2.6 4.5 6 19.5 6 line 2.6 4.5 12 19.5 12 line 2.6 4.5 18 19.5 18"},
    {"up", "line 3 12 19 12 6 line 3 6 11 12 5 18 11"},
    {"down", "line 3 12 5 12 18 line 3 6 13 12 19 18 13"},
    {"left", "line 3 19 12 6 12 line 3 11 6 5 12 11 18"},
    {"right", "line 3 5 12 18 12 line 3 13 6 19 12 13 18"},
    {"star", "fill 1 12 3 14.6 8.9 21 9.5 16.2 13.8 17.6 20.1 12 16.8 6.4 20.1 7.8 13.8 3 9.5 9.4 8.9"},
    {"lock",
     "ring 12 7.6 5 2.4 cut box 6 8 12 14 0 add line 2.4 8.2 8 8.2 12 line 2.4 15.8 8 15.8 12 box 4.5 10 15 "
     "11.5 2.5 cut disc 12 14.7 1.7 line 1.6 12 15 12 17.8"},
    {"location", "disc 12 9.5 7.3 fill 0.6 6 14 18 14 12 21.8 cut disc 12 9.5 2.8"},
    {"person", "disc 12 7.5 4.5 box 4 13.8 16 14 7 cut box 0 21 24 9 0"},
    {"people",
     "disc 16.5 8 3.4 box 11.5 12.8 11.5 13 5 cut disc 8.5 8 5.6 box 0.8 12.2 15.6 14 7 add disc 8.5 8 4.1 "
     "box 2.2 13.6 "
     "12.8 12 6 cut box 0 20.5 24 9 0"},
    {"chat",
     "box 2.5 4 19 13 4 fill 0.6 6.5 15 12.5 15 6.5 20.8 cut disc 8 10.5 1.3 disc 12 10.5 1.3 disc 16 10.5 "
     "1.3"},
    {"trophy",
     "ring 6.5 7.5 3.8 1.8 ring 17.5 7.5 3.8 1.8 box 6 3 12 4 1 box 6 3 12 11.5 5.5 line 2.6 12 13 12 18 box "
     "7 18 10 3.2 1.4"},
    {"dice1", "box 3 3 18 18 4.5 cut disc 12 12 2"},
    {"dice2", "box 3 3 18 18 4.5 cut disc 16 8 2 disc 8 16 2"},
    {"dice3", "box 3 3 18 18 4.5 cut disc 16.5 7.5 1.9 disc 12 12 1.9 disc 7.5 16.5 1.9"},
    {"dice4", "box 3 3 18 18 4.5 cut disc 8 8 1.9 disc 16 8 1.9 disc 8 16 1.9 disc 16 16 1.9"},
    {"dice5",
     "box 3 3 18 18 4.5 cut disc 7.6 7.6 1.8 disc 16.4 7.6 1.8 disc 12 12 1.8 disc 7.6 16.4 1.8 disc 16.4 "
     "16.4 1.8"},
    {"dice6",
     "box 3 3 18 18 4.5 cut disc 8 7 1.7 disc 16 7 1.7 disc 8 12 1.7 disc 16 12 1.7 disc 8 17 1.7 disc 16 17 "
     "1.7"},
    {"card", "box 5 2.5 14 19 2.6 cut fill 0.5 12 7.6 15 12 12 16.4 9 12"},
    {"coin", "#E9AE24 disc 12 12 10 #F8D25C disc 12 12 7.6 #E9AE24 fill 0.6 12 8 15 12 12 16 9 12"},
    {"brick",
     "#B9482C box 2 4.5 20 15 1.5 #D9694A box 3 5.5 11 3.8 0.8 box 15.2 5.5 5.8 3.8 0.8 box 3 10.2 5.8 3.8 "
     "0.8 box 10 10.2 "
     "11 3.8 0.8 box 3 14.9 11 3.6 0.8 box 15.2 14.9 5.8 3.6 0.8"},
    {"grain",
     "#C98A1B line 1.6 12 22 12 7 #EDB63A line 3.4 12 3.8 12 5.6 line 3.4 8 7 9.3 9.3 line 3.4 16 7 14.7 9.3 "
     "line 3.4 7.6 11.2 "
     "9.2 13.5 line 3.4 16.4 11.2 14.8 13.5 line 3.4 7.6 15.4 9.2 17.7 line 3.4 16.4 15.4 14.8 17.7"},
    {"lumber",
     "#7A4A26 disc 7 16 5 disc 17 16 5 disc 12 7.4 5 #D8A468 disc 7 16 3.6 disc 17 16 3.6 disc 12 7.4 3.6 "
     "#B07A42 ring 7 16 2 "
     "0.9 ring 17 16 2 0.9 ring 12 7.4 2 0.9"},
    {"ore",
     "#66707F fill 1 3 17.5 6 9 11.5 5 17.5 7.5 21 14 19 19.5 7 20 #8E99A8 fill 0.6 6.8 9.6 11.5 5.4 16.8 "
     "7.9 12.6 11.6 #B5BECA "
     "fill 0.6 13.2 12.6 17.2 8.8 20.2 14 16 16"},
    {"wool",
     "#4B423B line 2 8.5 16 8.5 20.5 line 2 14.5 16 14.5 20.5 #CFC7B6 disc 7 12 4.6 disc 11.5 8.8 5 disc 16 "
     "12 4.6 disc 11.5 "
     "14 5 #F4EFE4 disc 7 11.6 3.8 disc 11.5 8.6 4.2 disc 15.6 11.6 3.8 disc 11.5 13.4 4.2 #4B423B fill 1.8 "
     "18.2 9 20.4 12.4 "
     "18.8 13"},
    {"house", "fill 1 12 3.8 21 11.8 3 11.8 box 5 10 14 11 1.4 cut box 9.8 14 4.4 8 1"},
    {"road",
     "fill 0.8 8.5 3.5 15.5 3.5 21 20.5 3 20.5 cut line 1.6 12 5 12 7.4 line 1.8 12 10.6 12 13.4 line 2 12 "
     "17 12 20.4"},
    {"circle", "ring 12 12 12 1"},
    {"clock", "disc 12 12 9.8 cut line 2.2 12 6.6 12 12 15.6 14.4"},
    {"camera", "box 2.5 6.5 19 13.5 3 fill 1 9 5 15 5 16.5 8 7.5 8 cut disc 12 13 4.4 add disc 12 13 2.6"},
    {"trash",
     "line 2.2 4.8 6.2 19.2 6.2 box 9 2.8 6 4 1.2 fill 1 6.8 9 17.2 9 16.4 20.2 7.6 20.2 cut line 1.4 10.2 "
     "11.4 10.4 18 line 1.4 13.8 11.4 13.6 18"},
    {"info", "disc 12 12 9.8 cut disc 12 7.5 1.5 line 2.6 12 11.4 12 16.8"},
    {"warning", "fill 1.6 12 4.2 20.6 19.2 3.4 19.2 cut line 2.3 12 9.4 12 13.6 disc 12 17.2 1.4"},
    {"search", "ring 10.5 10.5 7.5 2.7 line 3.2 16 16 20.2 20.2"},
    {"play", "fill 1.6 7.8 5.6 18.6 12 7.8 18.4"},
    {"pause", "box 6 4.5 4.4 15 1.4 box 13.6 4.5 4.4 15 1.4"},
    {"skip", "fill 1.2 4 6 11 12 4 18 fill 1.2 12 6 19 12 12 18"},
    {"gift",
     "box 3 8 18 4.6 1.2 box 4.4 13.6 15.2 7.8 1.6 ring 8.8 5.6 3.2 1.7 ring 15.2 5.6 3.2 1.7 cut line 1.6 "
     "12 8 12 22"},
    {"wolf",
     "fill 0.8 3.6 3.4 9 7.4 15 7.4 20.4 3.4 19.4 13 12 21 4.6 13 cut disc 8.8 12 1.3 disc 15.2 12 1.3"},
    {"bear",
     "disc 6 6.6 3.6 disc 18 6.6 3.6 disc 12 12.8 8.4 cut disc 8.8 11.4 1.3 disc 15.2 11.4 1.3 disc 12 15.8 "
     "2"},
    {"eagle",
     "disc 10.4 9.6 6.8 fill 0.6 14.6 6 22 10.6 15.4 13.4 fill 0.8 4.6 12 15 13.4 12.6 21 3.4 21 cut disc "
     "12.4 8.6 "
     "1.5"},
    {"rank1", "fill 1.6 12 2.6 21.4 12 12 21.4 2.6 12 cut disc 12 12 1.9"},
    {"rank2", "fill 1.6 12 2.6 21.4 12 12 21.4 2.6 12 cut disc 9 12 1.8 disc 15 12 1.8"},
    {"rank3", "fill 1.6 12 2.6 21.4 12 12 21.4 2.6 12 cut disc 12 8.6 1.7 disc 8.6 14 1.7 disc 15.4 14 1.7"},
    {"rank4",
     "fill 1.6 12 2.6 21.4 12 12 21.4 2.6 12 cut disc 12 7.4 1.6 disc 12 16.6 1.6 disc 7.4 12 1.6 disc 16.6 "
     "12 1.6"},
    {"rank5",
     "fill 1.6 12 2.6 21.4 12 12 21.4 2.6 12 cut disc 12 7 1.5 disc 12 17 1.5 disc 7 12 1.5 disc 17 12 1.5 "
     "disc 12 12 "
     "1.5"},
    {"hammer", "line 2.6 12 9 12 22 fill 1 5 3.4 16.4 3.4 20.4 8.4 5 9.4"},
    {"heart", "disc 7.6 8.8 4.9 disc 16.4 8.8 4.9 fill 0.8 4.8 12.2 7.6 8 12 8.6 16.4 8 19.2 12.2 12 19.8"},
    {"flag", "line 2.2 5.5 3.5 5.5 21 fill 0.8 7.6 4.4 19.6 4.4 16.4 8.8 19.6 13.2 7.6 13.2"},
    {"backpack",
     "ring 12 6 4.2 2.2 box 5 6 14 15.6 4.6 box 2.2 13 4 7.4 1.6 box 17.8 13 4 7.4 1.6 cut line 1.6 "
     "5.4 12.4 5.4 21 line 1.6 18.6 12.4 18.6 21 line 1.8 8.6 13.2 15.4 13.2"},
    {"journal",
     "box 4.5 2.4 15.4 19.2 2.6 cut line 1.6 8 2 8 22 fill 0.2 12.6 2 16.6 2 16.6 9.2 14.6 7.4 12.6 "
     "9.2"},
    {"mail", "box 2.4 4.8 19.2 14.6 2.6 cut line 2 4.4 7.6 12 13 19.6 7.6"},
    {"mailOpen", "fill 1 3.2 10 12 3.4 20.8 10 20.8 20.4 3.2 20.4 cut line 2 4.4 11.4 12 16 19.6 11.4"},
    {"shop", "ring 12 7.4 4.8 2.2 box 4 8 16 13.4 2.8 cut disc 8.9 11.6 1.2 disc 15.1 11.6 1.2"},
    {"trade", "line 2.7 4 8.2 19.6 8.2 15.2 4 line 2.7 20 15.8 4.4 15.8 8.8 20"},
    {"compass", "disc 12 12 9.8 cut fill 0.5 16.4 7.6 13.6 13.6 7.6 16.4 10.4 10.4 add disc 12 12 1.3"},
    {"totem",
     "disc 12 6.6 4.4 box 7.4 9.6 9.2 12 1.4 fill 0.6 2.4 9.4 7.6 11.6 7.6 14.4 3.2 13.2 fill 0.6 "
     "21.6 9.4 16.4 11.6 16.4 14.4 20.8 13.2 cut disc 10.3 6.4 1 disc 13.7 6.4 1 line 1.5 9.8 15 "
     "14.2 15 line 1.5 9.8 18.2 14.2 18.2"},
    {"map",
     "fill 0.8 3.2 5.8 9 3.6 15 5.8 20.8 3.6 20.8 18.2 15 20.4 9 18.2 3.2 20.4 cut line 1.6 9 3 9 "
     "18 line 1.6 15 6 15 21"},
    {"locate",
     "ring 12 12 7.4 2.4 disc 12 12 2.6 line 2.4 12 2.2 12 5 line 2.4 12 19 12 21.8 line 2.4 2.2 12 "
     "5 12 line 2.4 19 12 21.8 12"},
    {"filter", "fill 1.2 4.4 5 19.6 5 14 12.4 14 17.4 10 20 10 12.4"},
    {"sort", "line 2.7 4.5 6 19.5 6 line 2.7 4.5 12 15 12 line 2.7 4.5 18 10.5 18"},
    {"grid",
     "box 3.5 3.5 7.6 7.6 1.8 box 12.9 3.5 7.6 7.6 1.8 box 3.5 12.9 7.6 7.6 1.8 box 12.9 12.9 7.6 "
     "7.6 1.8"},
    {"list",
     "disc 4.8 6 1.7 disc 4.8 12 1.7 disc 4.8 18 1.7 line 2.7 10 6 19.6 6 line 2.7 10 12 19.6 12 "
     "line 2.7 10 18 19.6 18"},
    {"refresh", "ring 12 12 8.8 2.7 cut fill 0 12 12 26 4 26 13 add fill 0.7 20.6 12.2 21.6 5.8 15 10"},
    {"share", "disc 17.8 5.6 3.3 disc 6 12 3.3 disc 17.8 18.4 3.3 line 2.2 17.8 5.6 6 12 17.8 18.4"},
    {"copy", "box 3 3 13 13 2.6 cut box 7 7 16 16 3.4 add box 8.8 8.8 12.2 12.2 2.6"},
    {"edit", "fill 0.9 15.8 4 20 8.2 8.8 19.4 4.2 19.8 4.6 15.2 cut line 1.5 13 6 18 11"},
    {"link",
     "line 2.6 10.8 7.4 13.6 4.7 17 4.4 19.6 7 19.3 10.4 16.6 13.2 line 2.6 13.2 16.6 10.4 19.3 7 "
     "19.6 4.4 17 4.7 13.6 7.4 10.8 line 2.6 9.6 14.4 14.4 9.6"},
    {"open",
     "line 2.7 10.4 5 5 5 5 19 19 19 19 13.6 line 2.7 11.6 12.4 19 5 line 2.7 14 4.4 19.6 4.4 19.6 "
     "10"},
    {"eye",
     "fill 0.8 2.6 12 7 7.4 12 5.8 17 7.4 21.4 12 17 16.6 12 18.2 7 16.6 cut disc 12 12 4.2 add "
     "disc 12 12 2.3"},
    {"sound",
     "ring 10.6 12 6.4 2.2 ring 10.6 12 10.4 2.2 cut box 0 0 13.8 24 0 fill 0 10.6 12 21 0 0 0 fill "
     "0 10.6 12 21 24 0 24 add fill 0.9 3.2 9.4 6.8 9.4 11.2 5.4 11.2 18.6 6.8 14.6 3.2 14.6"},
    {"music",
     "line 2.6 9.2 17.4 9.2 6 18.8 4.2 18.8 15.4 line 3.4 9.2 6.4 18.8 4.6 disc 6.8 17.6 3.3 disc "
     "16.4 15.6 3.3"},
    {"globe",
     "ring 12 12 9.8 2.2 line 2 3 12 21 12 line 2 12 3 8.6 7 7.6 12 8.6 17 12 21 line 2 12 3 15.4 7 "
     "16.4 12 15.4 17 12 21"},
    {"calendar",
     "box 3.2 4.6 17.6 16.6 2.8 line 2.6 8 3 8 6 line 2.6 16 3 16 6 cut line 1.8 3 9.8 21 9.8 disc "
     "8 13.8 1.3 disc 12 13.8 1.3 disc 16 13.8 1.3 disc 8 17.4 1.3 disc 12 17.4 1.3"},
    {"hourglass",
     "line 2.7 5.4 3.6 18.6 3.6 line 2.7 5.4 20.4 18.6 20.4 fill 0.6 7.2 5 16.8 5 16.8 7.8 13 12 "
     "16.8 16.2 16.8 19 7.2 19 7.2 16.2 11 12 7.2 7.8 cut fill 0.4 9.2 6.4 14.8 6.4 14.8 7.2 9.2 "
     "7.2"},
    {"sandGlass",
     "line 2.7 5.4 3 18.6 3 line 2.7 5.4 21 18.6 21 line 1.4 6.8 4 6.8 7.6 11 12 6.8 16.4 6.8 20 line 1.4 "
     "17.2 4 17.2 7.6 13 12 17.2 16.4 17.2 20"},
    {"sand",
     "fill 0.3 8.2 4.4 15.8 4.4 15.8 7.2 12.4 12 15.8 16.8 15.8 19.6 8.2 19.6 8.2 16.8 11.6 12 8.2 7.2"},
    {"boost", "fill 0.9 13.6 2.8 5.2 13.4 11 13.4 9.8 21.2 18.8 10 12.8 10"},
    {"shield", "fill 1 12 3 20 5.6 19.4 13 16.6 17.8 12 21 7.4 17.8 4.6 13 4 5.6"},
    {"safe",
     "fill 1 12 3 20 5.6 19.4 13 16.6 17.8 12 21 7.4 17.8 4.6 13 4 5.6 cut line 2.4 8.2 11.8 11 "
     "14.6 16 9"},
    {"crown", "fill 0.9 3.4 7 8.2 11 12 4.4 15.8 11 20.6 7 18.8 16.6 5.2 16.6 box 4.6 18.8 14.8 2.8 1.2"},
    {"medal",
     "fill 0.6 5.4 2.8 10 2.8 13 9 9 10 fill 0.6 18.6 2.8 14 2.8 11 9 15 10 disc 12 15 6.8 cut ring "
     "12 15 4.8 1.5"},
    {"badge",
     "disc 12 9.6 7.4 fill 0.6 7.2 13 16.8 13 17.4 21.4 12 18.8 6.6 21.4 cut fill 0.2 12 5.2 13.3 "
     "8.3 16.5 8.6 14.1 10.8 14.8 14 12 12.3 9.2 14 9.9 10.8 7.5 8.6 10.7 8.3"},
    {"target", "ring 12 12 9.8 2.5 ring 12 12 5.8 2.3 disc 12 12 1.7"},
    {"quest", "line 4.6 12 5 12 13 disc 12 19 2.6"},
    {"key", "ring 7.8 15.8 5.4 2.7 line 2.7 11.2 12.4 19.6 4 line 2.7 16 7.8 19.2 11"},
    {"scroll",
     "box 6.6 2.8 13 16 2.2 box 3 16 13.4 5.2 2.6 cut line 1.7 9.8 7.2 16.4 7.2 line 1.7 9.8 11 "
     "16.4 11 line 1.3 5 15.6 16.8 15.6"},
    {"research",
     "box 8.6 2.4 6.8 2.8 1.2 fill 1.2 10.4 4 13.6 4 13.6 9.2 19.4 19.4 4.6 19.4 10.4 9.2 cut disc "
     "10.2 16.6 1.4 disc 13.8 14.4 1.1"},
    {"almanac",
     "fill 0.8 2.9 5.4 8.4 4.8 10.6 6.2 10.6 19.6 8.4 18.4 2.9 19 fill 0.8 21.1 5.4 15.6 4.8 13.4 "
     "6.2 13.4 19.6 15.6 18.4 21.1 19"},
    {"chest",
     "box 3 4.4 18 9 3.8 box 3 11 18 9.8 1.8 cut line 1.6 2 11.6 22 11.6 add box 9.8 9.4 4.4 5.4 "
     "1.2 cut disc 12 12.2 1"},
    {"ticket",
     "box 2.2 6 19.6 12 2.2 cut disc 2.2 12 2.2 disc 21.8 12 2.2 line 1.5 15.2 8.2 15.2 9.4 line "
     "1.5 15.2 11.6 15.2 12.6 line 1.5 15.2 14.8 15.2 15.8"},
    {"crate",
     "fill 0.8 12 2.8 20.4 7.2 20.4 16.8 12 21.2 3.6 16.8 3.6 7.2 cut line 1.7 3.4 7.4 12 11.8 20.6 "
     "7.4 line 1.7 12 11.8 12 22"},
    {"steps",
     "fill 1 6.4 3.4 13 3.4 13 11.4 19.4 13.8 20.4 17.2 6.4 17.2 box 5.4 18.8 16 2.6 1 cut line 1.5 "
     "10.4 7.6 15 7.6 line 1.5 10.4 10.8 15 10.8"},
    {"park",
     "disc 12 7.8 5.6 disc 7.8 11.6 4.4 disc 16.2 11.6 4.4 line 2.8 12 12 12 21 cut line 1.4 12 "
     "12.4 12 14.6"},
    {"grow",
     "line 2.6 12 21 12 12 fill 0.9 12 12.8 6 12.2 3.8 6.2 9.6 6.8 fill 0.9 12 10.6 13.8 4.8 20.2 "
     "3.8 18.8 9.8"},
    {"township",
     "fill 1 8 3.4 14.6 9.6 1.4 9.6 box 3 8.6 10 12.6 1 fill 1 18 9.6 22.8 14 13.2 14 box 14.4 13 7.2 8.2 1 "
     "cut box 6.4 14 3.2 8 0.8"},
    {"megacity",
     "box 2.4 11 5 10.4 0.8 box 8.2 5 7.6 16.4 0.8 box 16.6 8.4 5 13 0.8 line 1.8 12 2.4 12 6 cut box 10.6 "
     "8.4 2.8 2.2 0.4 box 10.6 12.4 2.8 2.2 0.4 box 10.6 16.4 2.8 2.2 0.4"},
    {"townHall",
     "fill 0.9 12 3 20.6 8.4 3.4 8.4 box 4.6 10.6 3.4 7.2 0.6 box 10.3 10.6 3.4 7.2 0.6 box 16 10.6 "
     "3.4 7.2 0.6 box 3 19 18 2.6 1.1"},
    {"outpost",
     "box 4.8 2.8 3.6 5 0.6 box 10.2 2.8 3.6 5 0.6 box 15.6 2.8 3.6 5 0.6 box 4.8 6 14.4 4 0.8 box "
     "6.6 8 10.8 13.2 0.8 cut box 10 14 4 9 2"},
    {"craft",
     "fill 0.9 3.4 6.8 20.2 6.8 17 11 14.2 12.2 14.6 15.4 17.4 17.2 17.4 19.4 6.6 19.4 6.6 17.2 9.4 "
     "15.4 9.8 12.2 6.6 11"},
    {"tile", "fill 1 12 3 20 7.5 20 16.5 12 21 4 16.5 4 7.5"},
    {"addTile",
     "fill 1 12 3 20 7.5 20 16.5 12 21 4 16.5 4 7.5 cut line 2.4 12 8.2 12 15.8 line 2.4 8.2 12 "
     "15.8 12"},
    {"upgrade", "line 3 5 11.8 12 4.8 19 11.8 line 3 5 19 12 12 19 19"},
    {"hand",
     "#14263A line 5.4 9 4.8 9 14 line 5.4 12.3 10.6 12.3 14 line 5.4 15.3 11.3 15.3 14 line 5.4 18.1 12.6 "
     "18.1 15 line 5.4 4.8 13.6 8.6 17.6 box 6.3 12.2 14.5 10.4 5 "
     "#FFFFFF line 3.2 9 4.8 9 14 line 3.2 12.3 10.6 12.3 14 line 3.2 15.3 11.3 15.3 14 line 3.2 18.1 12.6 "
     "18.1 15 line 3.2 4.8 13.6 8.6 17.6 box 7.4 13.2 12.3 8.3 4 "
     "#C9D3DC line 0.7 10.7 11 10.7 14 line 0.7 13.8 11.6 13.8 14.2 line 0.7 16.7 12.6 16.7 14.8"},
    {"tap", "line 3.8 10.2 13 10.2 4.6 box 8.3 9.8 11.3 11.6 4.6 line 3.4 5.4 13.2 9.4 18"},
    {"harvest",
     "line 2.4 7 10.4 10 4.4 line 2.4 17 10.4 14 4.4 line 2.8 3.6 11 20.4 11 fill 1 4.8 11 19.2 11 "
     "17.2 20 6.8 20 cut line 1.5 9.4 13.8 9.8 17.8 line 1.5 14.6 13.8 14.2 17.8"},
    {"qr",
     "box 3 3 8 8 1.5 box 13 3 8 8 1.5 box 3 13 8 8 1.5 cut box 5.2 5.2 3.6 3.6 0.4 box 15.2 5.2 "
     "3.6 3.6 0.4 box 5.2 15.2 3.6 3.6 0.4 add box 13 13 3.4 3.4 0.6 box 17.6 17.6 3.4 3.4 0.6 box "
     "17.8 13 3.2 2.2 0.5 box 13 18.6 2.2 2.4 0.5"},
    {"download", "line 2.8 12 3.8 12 14.4 line 2.8 6.8 10 12 15.2 17.2 10 line 2.8 4.8 20 19.2 20"},
    {"upload", "line 2.8 12 15 12 4.6 line 2.8 6.8 9.2 12 4 17.2 9.2 line 2.8 4.8 20 19.2 20"},
    {"cloud", "disc 7.6 13.4 4.8 disc 13 9.8 5.8 disc 17.6 14 4 box 7.4 12 10.4 6.1 2"},
    {"offline",
     "disc 7.6 13.4 4.8 disc 13 9.8 5.8 disc 17.6 14 4 box 7.4 12 10.4 6.1 2 cut line 5.4 4 4 20.6 "
     "20.6 add line 2.4 4 4 20.6 20.6"},
    {"more", "disc 5 12 2.3 disc 12 12 2.3 disc 19 12 2.3"},
    {"help",
     "disc 12 12 9.8 cut line 2.3 8.9 9.4 9.7 7.5 12 6.7 14.4 7.7 14.9 9.9 13.3 11.6 12 12.8 12 "
     "13.8 disc 12 17.3 1.4"},
    {"block", "ring 12 12 9.8 2.7 line 2.7 5.6 5.6 18.4 18.4"},
    {"addFriend",
     "disc 9.4 7.6 4.4 box 2 13.8 14.8 14 7 cut box 0 20.8 24 9 0 add line 2.6 19.2 6 19.2 13 line "
     "2.6 15.7 9.5 22.7 9.5"},
    {"like",
     "box 3 10.4 4.4 10.4 1.4 fill 1.2 9.4 11.2 12.4 4.4 14.2 5 13.8 9.8 19.6 9.8 20 12 18 19.6 9.4 "
     "19.6"},
    {"smile",
     "disc 12 12 9.8 cut disc 8.6 9.6 1.5 disc 15.4 9.6 1.5 line 2.2 7.6 14 9.4 16 12 16.7 14.6 16 "
     "16.4 14"},
    {"send", "fill 0.9 3.6 4.4 20.8 12 3.6 19.6 6 12 cut line 1.7 5 12 14 12"},
    {"reply", "line 2.8 9.4 5 4 10.4 9.4 15.8 line 2.8 4.6 10.4 14 10.4 18.6 12.8 20 19"},
    {"logout",
     "line 2.7 10 4.4 5 4.4 5 19.6 10 19.6 line 2.7 10.4 12 19.6 12 line 2.7 15.4 7.4 20 12 15.4 "
     "16.6"},
    {"car",
     "fill 1 6.8 5.8 17.2 5.8 19.8 11.4 4.2 11.4 box 2.8 10 18.4 7.8 2 disc 7 18 2.4 disc 17 18 2.4 "
     "cut fill 0.3 8 7.8 16 7.8 17.3 10.4 6.7 10.4 disc 6.6 14 1.3 disc 17.4 14 1.3"},
    {"walk",
     "disc 13.2 4.2 2.5 line 3 12 9 11 14 14.4 16.6 15.2 21 line 2.8 11 14 9.6 17.6 6.8 20.8 line "
     "2.5 7.6 12.6 9.2 9.2 12.4 8.2 15 11.4 18 12.4"},
    {"sun",
     "disc 12 12 5 line 2.3 12 2.4 12 4.4 line 2.3 12 19.6 12 21.6 line 2.3 2.4 12 4.4 12 line 2.3 "
     "19.6 12 21.6 12 line 2.3 5.2 5.2 6.6 6.6 line 2.3 17.4 17.4 18.8 18.8 line 2.3 5.2 18.8 6.6 "
     "17.4 line 2.3 17.4 6.6 18.8 5.2"},
    {"chart", "box 3.6 12.4 4.4 8.2 1.2 box 9.8 7.6 4.4 13 1.2 box 16 3.4 4.4 17.2 1.2"},
    {"podium", "disc 12 4.4 2.4 box 9.2 8.4 5.6 12.6 0.9 box 2.8 12.4 5.4 8.6 0.9 box 15.8 14.6 5.4 6.4 0.9"},
    {"photo",
     "box 2.6 4.2 18.8 15.6 2.6 cut disc 8 9.2 1.9 fill 0.4 5.4 17 10.2 12.4 12.6 14.6 15.6 10.8 "
     "18.8 17"},
    {"video", "box 2.4 5.8 13 12.4 2.6 fill 0.9 17.2 10.6 20.8 8 20.8 16 17.2 13.4"},
    {"gem",
     "#E5484D fill 0.8 7.2 4.5 16.8 4.5 21.5 10 12 20.5 2.5 10 #F5A3A5 fill 0.3 8.6 6.2 15.4 6.2 17.4 9.6 "
     "6.6 9.6"},
    {"bookmark", "fill 1 6.4 3.6 17.6 3.6 17.6 20 12 15.8 6.4 20"},
    {"spark", "fill 0.5 12 2.2 14.3 9.7 21.8 12 14.3 14.3 12 21.8 9.7 14.3 2.2 12 9.7 9.7"},
    {"cards", "box 9 2.4 11.6 15.6 2.2 cut box 1.8 4.8 14 18 3.4 add box 3.4 6.4 11 15.2 2.2"},
    {"phone", "box 6 2.2 12 19.6 2.6 cut box 8 5 8 11.6 0.6 disc 12 19.2 1.1"},
    {"vp",
     "#9A6A0C fill 1.2 12 2.6 20.2 7.3 20.2 16.7 12 21.4 3.8 16.7 3.8 7.3 #F6C440 fill 1 12 4.4 "
     "18.6 8.2 18.6 15.8 12 19.6 5.4 15.8 5.4 8.2 #7A5207 fill 0.3 12 7.4 13.5 10.6 17 10.9 14.4 "
     "13.2 15.2 16.6 12 14.8 8.8 16.6 9.6 13.2 7 10.9 10.5 10.6"},
    {"xp",
     "#2A4FA3 fill 1.4 12 2.6 14.8 9.2 21.4 12 14.8 14.8 12 21.4 9.2 14.8 2.6 12 9.2 9.2 #6FA0F2 "
     "fill 0.9 12 5.2 14 10 18.8 12 14 14 12 18.8 10 14 5.2 12 10 10"},
    {"researchPoint",
     "#5A3E9E box 8.4 2 7.2 3.2 1.3 fill 1.3 10.2 4 13.8 4 13.8 9.2 19.6 19.4 4.4 19.4 10.2 9.2 "
     "#E6DBFF fill 0.3 11.2 5.4 12.8 5.4 12.8 9.8 17.8 18.6 6.2 18.6 11.2 9.8 #8E63E6 fill 0.3 9.4 "
     "13.4 14.6 13.4 17.6 18.6 6.4 18.6 #FFFFFF disc 10.4 16.4 1 disc 13.6 15.2 0.8"},
    {"totemToken",
     "#0E6B5C disc 12 12 10 #3FBFA8 disc 12 12 7.8 #0B4F45 disc 12 9.2 2.9 box 9.4 11 5.2 6.4 1 "
     "fill 0.4 6.4 10.8 9.6 12 9.6 13.8 7 13 fill 0.4 17.6 10.8 14.4 12 14.4 13.8 17 13 #3FBFA8 "
     "disc 10.9 9 0.7 disc 13.1 9 0.7"},
    {"explorerPoint",
     "#A8481C disc 12 12 10 #F39A5B disc 12 12 7.8 #7C3210 fill 0.4 16 8 13.6 13.6 8 16 10.4 10.4 "
     "#FFE3CC disc 12 12 1.2"},
    {"eventTicket",
     "#8B2F6C box 1.8 5.6 20.4 12.8 2.4 #EC8BC4 box 3.2 7 17.6 10 1.4 #8B2F6C disc 1.8 12 2.4 disc "
     "22.2 12 2.4 fill 0.3 10.6 8.6 11.6 11 14 12 11.6 13 10.6 15.4 9.6 13 7.2 12 9.6 11 line 1.3 "
     "16.8 8.8 16.8 9.8 line 1.3 16.8 11.6 16.8 12.4 line 1.3 16.8 14.2 16.8 15.2"},
    {"eventTicketTimed",
     "#8B2F6C box 1.8 3.6 20.4 12.8 2.4 #EC8BC4 box 3.2 5 17.6 10 1.4 #8B2F6C fill 0.3 9 6.6 10 9 "
     "12.4 10 10 11 9 13.4 8 11 5.6 10 8 9 #FFFFFF disc 17 16.4 6.2 #5A3E9E disc 17 16.4 5.2 "
     "#FFFFFF line 1.6 17 13.4 17 16.6 19 18"},
    {"crateFull",
     "#7A4A26 fill 1 12 2.6 20.6 7 20.6 17 12 21.4 3.4 17 3.4 7 #E2B077 fill 0.5 12 4.2 18.8 7.7 12 "
     "11.2 5.2 7.7 #C58B4E fill 0.5 4.7 9.3 11.2 12.7 11.2 19.6 4.7 16.2 #A86F38 fill 0.5 19.3 9.3 "
     "12.8 12.7 12.8 19.6 19.3 16.2"},
    {"next", "line 3 9 5 16 12 9 19"},
    {"expand", "line 3 5 8.6 12 15.6 19 8.6"},
    {"collapse", "line 3 5 15.4 12 8.4 19 15.4"},
    BANNERS("Plain", ""),
    BANNERS("Stripes", " #FFFFFF line 2 9 4 9 16.6 line 2 15 4 15 16.6"),
    BANNERS("Waves",
            " #FFFFFF line 1.6 6 7.6 9 6 12 7.6 15 6 18 7.6 line 1.6 6 12.6 9 11 12 12.6 15 11 18 12.6"),
};
#undef BANNERS
#undef BANNER

// The first five have an outline that Distance can measure. The last three draw nothing
// themselves: Draw takes them as changes to how the shapes after them are used.
enum class Step : uint8_t { Disc, Ring, Box, Fill, Line, Cut, Add, Color };

struct Shape {
    Step step;
    // The numbers in the order of the text. A fill or line has one number and then pairs, so 28
    // places hold up to 13 points: 1 + 2 * 13 = 27. The longest outline in the table, in "craft",
    // has 12 points and takes 25. Give it more room before adding a longer one.
    std::array<float, 28> n{};
    int count = 0;
    // Set only for a Color step. A disc or box keeps the white from here, and Draw paints it with
    // the last Color step before it instead.
    Color color{1, 1, 1, 1};
};

// Each name or colour opens a new step, and each number goes to the step opened last. The text
// must therefore begin with a name or a colour, since a leading number would have no step to go
// to. An empty text gives no steps.
std::vector<Shape> Read(std::string_view text) {
    // Color is absent because Read knows it by its '#'. Names must match exactly, in lower case.
    static constexpr std::pair<std::string_view, Step> kSteps[] = {
        {"disc", Step::Disc}, {"ring", Step::Ring}, {"box", Step::Box}, {"fill", Step::Fill},
        {"line", Step::Line}, {"cut", Step::Cut},   {"add", Step::Add},
    };
    std::vector<Shape> shapes;
    while (!text.empty()) {
        std::string_view word = text.substr(0, text.find(' '));
        // The last word has no space behind it, so the length is capped: for a final "7" the word
        // and its space would be 2 characters where only 1 is left. Just one space is dropped, so
        // a second one in a row would make an empty word, and word[0] below needs a character.
        text.remove_prefix(std::min(word.size() + 1, text.size()));
        if (word.starts_with('#')) {
            // A colour that can't be parsed turns white, and the step is still added, so the
            // layers stay divided as written.
            shapes.push_back({.step = Step::Color, .color = ParseColor(word).value_or(kWhite)});
        } else if (std::isalpha(uint8_t(word[0]))) {
            // A name that isn't in the list adds no step, and its numbers would then run on into
            // the step before it. A new kind of shape needs an entry here as well as a case in
            // Distance.
            for (auto& [name, step] : kSteps)
                if (name == word) shapes.push_back({.step = step});
        } else {
            Shape& shape = shapes.back();
            // from_chars takes a point as the decimal sign whatever the locale is. The place is
            // used up even if the word is no number: it stays 0 there, and the numbers after it
            // keep their positions.
            std::from_chars(word.data(), word.data() + word.size(), shape.n[shape.count++]);
        }
    }
    return shapes;
}

// Drops p onto the line through a and b and clamps the foot to the segment, so beyond an end the
// distance is that to the end point. From a (5, 12) to b (19, 12) with p at (12, 15): 98 / 196 =
// 0.5, the foot is (12, 12) and the distance 3. The two ends must differ, or this divides zero by
// zero.
float ToSegment(glm::vec2 p, glm::vec2 a, glm::vec2 b) {
    glm::vec2 way = b - a;
    return glm::length(p - a - way * glm::clamp(glm::dot(p - a, way) / glm::dot(way, way), 0.f, 1.f));
}

// Below zero inside.
float Distance(const Shape& shape, glm::vec2 p) {
    auto& n = shape.n;
    // For fill and line only: n[0] is the rounding or the width, so the pairs start at n[1].
    auto point = [&](int i) { return glm::vec2(n[1 + 2 * i], n[2 + 2 * i]); };
    int points = (shape.count - 1) / 2;
    // Far outside, so a line with fewer than two points covers nothing.
    float distance = 1e9f;
    switch (shape.step) {
        case Step::Disc:
            return glm::length(p - glm::vec2(n[0], n[1])) - n[2];
        // The width goes inwards from r, so the outer edge stays at r. "ring 12 7.6 5 2.4" covers
        // the radii from 2.6 to 5: the middle of the band is at 3.8 and gives -1.2, both edges
        // give 0.
        case Step::Ring:
            return std::abs(glm::length(p - glm::vec2(n[0], n[1])) - n[2] + n[3] / 2) - n[3] / 2;
        case Step::Box: {
            // Folds the four quarters into one around the box's middle, then measures against a
            // box smaller by the radius on each side. For "box 3 3 18 18 4.5" half is 9 and the
            // middle (12, 12). There q is -4.5 both ways and the result -9. At the corner (3, 3) q
            // is 4.5 both ways, its length about 6.4, and the result about 1.9: the rounding
            // leaves the corner outside. The radius should not exceed half the shorter side.
            glm::vec2 half = glm::vec2(n[2], n[3]) / 2.f,
                      q = glm::abs(p - glm::vec2(n[0], n[1]) - half) - half + n[4];
            return std::min(std::max(q.x, q.y), 0.f) + glm::length(glm::max(q, 0.f)) - n[4];
        }
        // The nearest segment counts. The last point isn't joined to the first, so a closed
        // outline has to repeat its first point.
        case Step::Line:
            for (int i = 0; i + 1 < points; ++i)
                distance = std::min(distance, ToSegment(p, point(i), point(i + 1)));
            // Taking off half the width all around makes ends and bends round. A line of width 3.2
            // that starts at x 5 therefore begins to cover at x 3.4.
            return distance - n[0] / 2;
        case Step::Fill: {
            bool inside = false;
            // j trails i by one and starts at the last point, which closes the outline without
            // repeating a point.
            for (int i = 0, j = points - 1; i < points; j = i++) {
                glm::vec2 a = point(i), b = point(j);
                distance = std::min(distance, ToSegment(p, a, b));
                // Counts the edges crossed on the way from p to the right: an odd count means
                // inside. The strict comparison on both ends counts a corner at p's height once
                // and skips level edges, so the division never meets a zero. For "play" and p (10,
                // 12) the left edge lies at 7.8, behind p. The edge from (7.8, 5.6) to (18.6, 12)
                // isn't crossed, as neither end is below p. The one from (18.6, 12) to (7.8, 18.4)
                // is crossed at 18.6, so p is inside.
                if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x)
                    inside = !inside;
            }
            // Moves the edge outwards by the rounding, so corners must be set further in than the
            // picture shall reach: the tip of "play" at 18.6 with 1.6 ends at 20.2.
            return (inside ? -distance : distance) - n[0];
        }
        // Draw handles Cut, Add and Color itself and doesn't pass them here.
        default:
            return distance;
    }
}

}  // namespace

// Views the table itself, which lives as long as the program, so the span and the texts in it can
// be kept.
std::span<const Icon> AllIcons() { return kIcons; }

// The cost grows with pixels times steps, since each pixel goes through the whole list. A size of
// 0 gives a picture without pixels.
void Icon::Draw(int size, GlyphBitmap& to) const {
    std::vector<Shape> steps = Read(shapes);
    // Replaces all that was in `to`, old pixels and offset included, so a bitmap can be used
    // again.
    to = {.size = {size, size}, .colored = IsColored()};
    // Widened before multiplying, so that the product isn't formed in int.
    to.pixels.reserve(size_t(size) * size * (to.colored ? 4 : 1));
    // Grid units to a pixel: 0.5 for a size of 48. It turns pixels into grid places, and distances
    // back into pixels.
    float unit = 24.f / float(size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // Measured at the middle of the pixel: at a size of 48 the first one lies at 0.25, not
            // at 0.
            glm::vec2 p = (glm::vec2(x, y) + 0.5f) * unit;
            glm::vec4 pixel(0), color(1);
            float distance = 1e9f;
            bool cuts = false;
            // Distance in pixels becomes coverage: 1 from half a pixel inside, 0.5 on the edge, 0
            // from half a pixel outside. All four channels are mixed, starting from zero, so an
            // opaque colour at half coverage gives half of each channel and an alpha of 0.5. That
            // is the form with alpha multiplied in that GlyphBitmap asks for. It reads color and
            // distance as they are when it's called.
            auto lay = [&] { pixel = glm::mix(pixel, color, glm::clamp(0.5f - distance / unit, 0.f, 1.f)); };
            for (const Shape& shape : steps) {
                if (shape.step == Step::Color) {
                    // The layer gathered so far must be laid in its own colour before color and
                    // distance change. For a colour at the very start the distance is still 1e9,
                    // the coverage 0, and nothing happens.
                    lay();
                    color = shape.color;
                    distance = 1e9f;
                    // Each layer begins by adding, so a cut doesn't reach into the next colour,
                    // nor can it open a hole in the layers already laid.
                    cuts = false;
                } else if (shape.step == Step::Cut || shape.step == Step::Add) {
                    // Holds for all shapes up to the next cut, add or colour, not just for the one
                    // that follows.
                    cuts = shape.step == Step::Cut;
                } else {
                    float d = Distance(shape, p);
                    // The smaller distance joins two shapes, and the larger one against the
                    // reversed sign takes the second away. In the middle of "dice1" the box gives
                    // -9 and the disc -2, so max(-9, 2) = 2 lies outside: a hole. A cut before any
                    // shape changes nothing, as 1e9 stays the larger.
                    distance = cuts ? std::max(distance, -d) : std::min(distance, d);
                }
            }
            // No colour follows the last layer, so it is laid here. For an icon without colours
            // this is the only time.
            lay();
            uint32_t packed = PackColor(pixel);
            // Lowest byte first. Without colours the pixel was mixed from zero towards ones, so
            // its four channels all hold the coverage, and the top byte alone is kept. The count
            // has to match what was reserved: 4 or 1 for each pixel.
            for (int c = to.colored ? 0 : 3; c < 4; ++c) to.pixels.push_back(uint8_t(packed >> (8 * c)));
        }
}

}  // namespace Engine
