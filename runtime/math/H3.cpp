#include "runtime/math/H3.h"

#include <glm/gtc/constants.hpp>

namespace Orvex {
namespace {

constexpr int kBaseCells = 122;
constexpr int kSteps = 6;  // directions on the lattice, a sixth of a turn apart

// A point of the triangular lattice: a + b·ω, where ω is a third of a turn.
struct Hex {
    int64_t a = 0;
    int64_t b = 0;

    bool operator==(const Hex&) const = default;
    constexpr Hex operator+(Hex o) const { return {a + o.a, b + o.b}; }
    constexpr Hex operator-(Hex o) const { return {a - o.a, b - o.b}; }
    constexpr Hex operator*(int64_t s) const { return {a * s, b * s}; }
    constexpr Hex operator*(Hex o) const { return {a * o.a - b * o.b, a * o.b + b * o.a - b * o.b}; }
    glm::dvec2 Plane() const { return {a - b * 0.5, b * (glm::root_three<double>() / 2)}; }
};

constexpr Hex kUnit[kSteps] = {{1, 0}, {1, 1}, {0, 1}, {-1, 0}, {-1, -1}, {0, -1}};
constexpr Hex Unit(int step) { return kUnit[(step + 2 * kSteps) % kSteps]; }

// One cell of a resolution measured in cells of the next, which lie turned by 19.1 degrees: one way for odd
// resolutions, back again for even ones.
constexpr Hex kFiner[2] = {{3, 1}, {2, -1}};

// A digit of the index names a child by its direction from the middle one (digit 0).
constexpr int kStepOfDigit[7] = {-1, 4, 2, 3, 0, 5, 1};
constexpr int kDigitOfStep[kSteps] = {4, 6, 2, 3, 1, 5};
constexpr int kMissingDigit = 1;  // pentagons have no child there

// The directions around a pentagon, counter-clockwise, and their place in that order.
constexpr int kPentagonSteps[5] = {0, 1, 2, 3, 5};
constexpr int kPentagonWedge[kSteps] = {0, 1, 2, 3, -1, 4};

// Of every base cell the neighbour that lies in the direction of step 0.
constexpr uint8_t kFirstNeighbour[kBaseCells] = {
    4,   0,   0,   4,   3,   8,   1,   3,   4,   1,   5,   2,   4,   3,   9,   4,   8,   35, 5,   7,   40,
    13,  15,  39,  10,  45,  12,  14,  12,  13,  16,  15,  52,  22,  54,  17,  55,  24,  29, 59,  60,  22,
    28,  26,  28,  63,  27,  69,  67,  33,  70,  38,  32,  31,  34,  72,  35,  37,  44,  39, 40,  81,  82,
    79,  84,  86,  49,  87,  90,  89,  83,  51,  80,  54,  52,  94,  58,  93,  95,  93,  99, 61,  62,  100,
    97,  66,  104, 67,  99,  69,  106, 105, 108, 109, 107, 109, 76,  103, 82,  106, 108, 81, 114, 116, 86,
    113, 117, 115, 118, 117, 119, 116, 120, 117, 118, 120, 113, 113, 117, 121, 121, 117};

// The corners of the icosahedron in Fuller's orientation, all of them at sea; the other six lie opposite.
constexpr glm::dvec3 kCorners[6] = {{0.420152426708710003, 0.078145249402782959, 0.904082550615019298},
                                    {0.995009439436241649, -0.091347795276427931, 0.040147175877166645},
                                    {0.518836730327364437, 0.835420380378235850, 0.181331837557262454},
                                    {-0.414682225320335218, 0.655962405434800777, 0.630675807891475371},
                                    {-0.515455959944041808, -0.381716898287133011, 0.767200992517747538},
                                    {0.355781402532944713, -0.843580002466178147, 0.402234226602925571}};

// A face's plane: the lattice of resolution 0 has a point in its middle and one at each corner, two steps
// away.
struct Face {
    glm::dvec3 middle;
    glm::dvec3 x, y;  // one step of the lattice

    glm::dvec3 ToGlobe(glm::dvec2 p) const { return glm::normalize(middle + x * p.x + y * p.y); }
    glm::dvec2 FromGlobe(glm::dvec3 p) const {
        return glm::dvec2(glm::dot(p, x), glm::dot(p, y)) / (glm::dot(p, middle) * glm::dot(x, x));
    }
};

template <class Places, class Projection>
int Nearest(const Places& places, glm::dvec3 p, Projection middle) {
    auto nearness = [&](const auto& place) { return glm::dot(std::invoke(middle, place), p); };
    return int(std::ranges::max_element(places, {}, nearness) - places.begin());
}

// How a face sees a base cell that reaches into it, with the neighbouring faces folded flat into its plane.
struct View {
    const Face* face;
    int baseCell;
    Hex at;
    int turn;        // steps from the cell's directions to those of the face
    int wedge = -1;  // pentagons: which of the five wedges around the cell this face is
    int inward = 0;  // pentagons: the step from the cell to the middle of the face

    // `step` is the cell's own direction towards the child that holds the point.
    int Turn(int step) const {
        if (wedge < 0 || step < 0) return turn;
        int away = (kPentagonWedge[step] - wedge + 7) % 5 - 2;
        return inward + away - step;
    }
    // The same, the direction being given as the face sees it.
    int TurnFromFace(int step) const {
        if (wedge < 0 || step < 0) return turn;
        int away = (step - inward + 2 * kSteps + 2) % kSteps - 2;
        return step - kPentagonSteps[(wedge + away + 5) % 5];
    }
};

struct Globe {
    std::vector<Face> faces;
    std::vector<std::vector<View>> ofFace;  // by face
    std::vector<View> ofCell[kBaseCells];
    bool pentagon[128] = {};  // any number that an index can hold

    Globe() {
        glm::dvec3 corners[12];
        for (int i = 0; i < 12; ++i) corners[i] = i < 6 ? kCorners[i] : -kCorners[i - 6];
        auto adjacent = [&](int i, int j) { return glm::dot(corners[i], corners[j]) > 0; };
        for (int i = 0; i < 12; ++i)
            for (int j = i + 1; j < 12; ++j)
                for (int k = j + 1; k < 12; ++k)
                    if (adjacent(i, j) && adjacent(j, k) && adjacent(i, k))
                        AddFace(corners[i], glm::normalize(corners[i] + corners[j] + corners[k]));

        std::vector<Hex> inside{{}}, seen;
        for (int step = 0; step < kSteps; ++step) {
            inside.push_back(Unit(step));
            if (step % 2 == 0) inside.push_back(Unit(step) * 2);
        }
        seen = inside;
        for (int step = 0; step < kSteps; ++step) seen.push_back(Unit(step) + Unit(step + 1));

        // Base cells are numbered from north to south.
        std::vector<glm::dvec3> cells;
        for (const Face& face : faces)
            for (Hex at : inside) cells.push_back(face.ToGlobe(at.Plane()));
        std::sort(cells.begin(), cells.end(), [](auto& a, auto& b) { return a.z > b.z; });
        cells.erase(
            std::unique(cells.begin(), cells.end(), [](auto& a, auto& b) { return a.z - b.z < 1e-9; }),
            cells.end());
        for (int i = 0; i < kBaseCells; ++i)
            pentagon[i] =
                std::any_of(corners, corners + 12, [&](auto& c) { return glm::dot(c, cells[i]) > 0.9999; });

        for (const Face& face : faces) {
            ofFace.emplace_back();
            for (Hex at : seen) {
                glm::dvec3 place = face.ToGlobe(at.Plane());
                int cell = Nearest(cells, place, std::identity());
                ofFace.back().push_back(See(face, cell, at, cells[cell], cells[kFirstNeighbour[cell]]));
                ofCell[cell].push_back(ofFace.back().back());
            }
        }
    }

    void AddFace(glm::dvec3 corner, glm::dvec3 middle) {
        glm::dvec3 x = (corner / glm::dot(corner, middle) - middle) / 2.0;
        faces.push_back({middle, x, glm::cross(middle, x)});
    }

    static int Round(glm::dvec2 direction, int parts) {
        double turn = std::atan2(direction.y, direction.x) / glm::two_pi<double>();
        return (int(std::lround(turn * parts)) + parts) % parts;
    }

    View See(const Face& face, int cell, Hex at, glm::dvec3 place, glm::dvec3 neighbour) const {
        if (!pentagon[cell])
            return {&face, cell, at, Round(face.FromGlobe(neighbour) - face.FromGlobe(place), kSteps)};
        int inward = Round(-at.Plane(), kSteps);
        glm::dvec3 first = neighbour - place * glm::dot(neighbour, place);
        int wedge = Round({glm::dot(face.middle, first), glm::dot(face.middle, glm::cross(place, first))}, 5);
        return {&face, cell, at, inward - kPentagonSteps[wedge], wedge, inward};
    }
};

const Globe& TheGlobe() {
    static const Globe globe;
    return globe;
}

// mode (4 bits), reserved (3), resolution (4), base cell (7), fifteen digits (3 each); unused digits are 7.
constexpr int kModeShift = 59, kResolutionShift = 52, kBaseShift = 45;
constexpr int DigitShift(int resolution) { return 3 * (kH3MaxResolution - resolution); }

int BaseCell(H3Index cell) { return cell >> kBaseShift & 127; }
int Digit(H3Index cell, int resolution) { return cell >> DigitShift(resolution) & 7; }

H3Index MakeCell(int resolution, int baseCell) {
    return H3Index(1) << kModeShift | H3Index(resolution) << kResolutionShift |
           H3Index(baseCell) << kBaseShift | ((H3Index(1) << DigitShift(resolution)) - 1);
}

int FirstDigit(H3Index cell) {
    for (int r = 1; r <= h3GetResolution(cell); ++r)
        if (int digit = Digit(cell, r)) return digit;
    return 0;
}

int64_t PowerOfSeven(int exponent) {
    int64_t power = 1;
    while (exponent-- > 0) power *= 7;
    return power;
}

LatLng ToLatLng(const Face& face, glm::dvec2 at) {
    glm::dvec3 p = face.ToGlobe(at);
    return {glm::degrees(std::atan2(p.z, std::hypot(p.x, p.y))), glm::degrees(std::atan2(p.y, p.x))};
}

// Points around a base cell, in its directions and in fractions of a step of resolution 0.
struct Around {
    int baseCell;
    int64_t scale;

    struct Spot {
        const View* view;
        Hex at;
    };

    Hex In(const View& view, int step, Hex point) const {
        return view.at * scale + point * Unit(view.Turn(step));
    }

    // On the face that holds the point; `step` leads towards the child that the point belongs to.
    Spot Find(int step, Hex point) const {
        Spot best{};
        int64_t least = std::numeric_limits<int64_t>::max();
        for (const View& view : TheGlobe().ofCell[baseCell]) {
            Hex at = In(view, step, point);
            if (int64_t out = std::ranges::max(Edges(at)); out < least) {
                least = out;
                best = {&view, at};
            }
        }
        return best;
    }

    // How far towards each edge of its face a point lies; the edge itself is at 2 * scale.
    static std::array<int64_t, 3> Edges(Hex at) { return {at.a + at.b, at.b - 2 * at.a, at.a - 2 * at.b}; }
};

// The middle of a cell, counted in cells of its resolution from the middle of its base cell.
Hex Middle(H3Index cell) {
    Hex at;
    for (int r = 1; r <= h3GetResolution(cell); ++r) {
        at = at * kFiner[r % 2];
        if (int digit = Digit(cell, r)) at = at + Unit(kStepOfDigit[digit]);
    }
    return at;
}

// Odd resolutions lie askew to the faces: their points are given on the lattice of the next one.
Hex Upright(Hex at, int resolution) { return resolution % 2 ? at * kFiner[0] : at; }
int64_t Scale(int resolution) { return PowerOfSeven((resolution + 1) / 2); }

void AppendChildren(H3Index cell, int resolution, std::vector<H3Index>& out) {
    int next = h3GetResolution(cell) + 1;
    if (next > resolution) return out.push_back(cell);
    bool pentagon = h3IsPentagon(cell);
    H3Index first = (cell & ~(H3Index(7) << DigitShift(next))) + (H3Index(1) << kResolutionShift);
    for (int digit = 0; digit < 7; ++digit)
        if (!pentagon || digit != kMissingDigit)
            AppendChildren(first | H3Index(digit) << DigitShift(next), resolution, out);
}

int64_t CountChildren(H3Index cell, int resolution) {
    int64_t all = PowerOfSeven(resolution - h3GetResolution(cell));
    return h3IsPentagon(cell) ? 1 + 5 * (all - 1) / 6 : all;
}

bool Covers(H3Index cell, int resolution) {
    return resolution <= kH3MaxResolution && h3IsValid(cell) && h3GetResolution(cell) <= resolution;
}

}  // namespace

int h3GetResolution(H3Index cell) { return cell >> kResolutionShift & 15; }

bool h3IsPentagon(H3Index cell) { return TheGlobe().pentagon[BaseCell(cell)] && !FirstDigit(cell); }

bool h3IsValid(H3Index cell) {
    int resolution = h3GetResolution(cell);
    if (BaseCell(cell) >= kBaseCells) return false;
    H3Index frame = MakeCell(resolution, BaseCell(cell));
    H3Index digits = (H3Index(1) << kBaseShift) - (H3Index(1) << DigitShift(resolution));
    if ((cell & ~digits) != frame) return false;
    for (int r = 1; r <= resolution; ++r)
        if (Digit(cell, r) == 7) return false;
    return !TheGlobe().pentagon[BaseCell(cell)] || FirstDigit(cell) != kMissingDigit;
}

H3Index geoToH3(LatLng place, int resolution) {
    if (resolution < 0 || resolution > kH3MaxResolution || !std::isfinite(place.Latitude + place.Longitude))
        return 0;
    double lat = glm::radians(place.Latitude), lng = glm::radians(place.Longitude);
    glm::dvec3 p{std::cos(lat) * std::cos(lng), std::cos(lat) * std::sin(lng), std::sin(lat)};

    const Globe& globe = TheGlobe();
    int face = Nearest(globe.faces, p, &Face::middle);

    // The nearest point of the lattice.
    glm::dvec2 at = globe.faces[face].FromGlobe(p) * double(PowerOfSeven(resolution / 2));
    if (resolution % 2) {
        glm::dvec2 turn = kFiner[1].Plane();
        at = {at.x * turn.x - at.y * turn.y, at.x * turn.y + at.y * turn.x};
    }
    double b = at.y * 2 / glm::root_three<double>(), a = at.x - b / 2, c = -a - b;
    double ra = std::round(a), rb = std::round(b), rc = std::round(c);
    double da = std::abs(ra - a), db = std::abs(rb - b), dc = std::abs(rc - c);
    if (da > db && da > dc)
        ra = -rb - rc;
    else if (db > dc)
        rb = -ra - rc;
    Hex hex = Unit(0) * int64_t(ra) + Unit(1) * int64_t(rb);

    // Up through the parents: the one of seven neighbours that stands on a point of the coarser lattice.
    int steps[kH3MaxResolution + 1];
    int first = -1;
    for (int r = resolution; r > 0; --r) {
        Hex back = kFiner[1 - r % 2];
        for (steps[r] = -1; steps[r] < kSteps; ++steps[r]) {
            Hex parent = (steps[r] < 0 ? hex : hex - Unit(steps[r])) * back;
            if (parent.a % 7 || parent.b % 7) continue;
            hex = {parent.a / 7, parent.b / 7};
            break;
        }
        if (steps[r] >= 0) first = steps[r];
    }

    for (const View& view : globe.ofFace[face]) {
        if (view.at != hex) continue;
        H3Index cell = MakeCell(resolution, view.baseCell);
        int turn = view.TurnFromFace(first);
        for (int r = 1; r <= resolution; ++r) {
            int digit = steps[r] < 0 ? 0 : kDigitOfStep[(steps[r] - turn + 2 * kSteps) % kSteps];
            cell |= H3Index(digit) << DigitShift(r);
        }
        return cell;
    }
    return 0;
}

LatLng h3ToGeo(H3Index cell) {
    int resolution = h3GetResolution(cell);
    Around around{BaseCell(cell), Scale(resolution)};
    auto [view, at] = around.Find(kStepOfDigit[FirstDigit(cell)], Upright(Middle(cell), resolution));
    return ToLatLng(*view->face, at.Plane() / double(around.scale));
}

std::vector<LatLng> h3ToGeoBoundary(H3Index cell) {
    int resolution = h3GetResolution(cell);
    Around around{BaseCell(cell), 3 * Scale(resolution)};  // corners lie on thirds of a step
    bool pentagon = h3IsPentagon(cell);
    Hex middle = Middle(cell) * 3;
    std::vector<LatLng> boundary;
    for (int side = 0; side < kSteps; ++side) {
        if (pentagon && kPentagonWedge[side] < 0) continue;
        int step = pentagon ? side : kStepOfDigit[FirstDigit(cell)];
        Hex corner = Upright(middle + Unit(side) + Unit(side + 1), resolution);
        Hex next = Upright(middle + Unit(side + 1) + Unit(side + 2), resolution);
        auto [view, from] = around.Find(step, corner);
        boundary.push_back(ToLatLng(*view->face, from.Plane() / double(around.scale)));

        // Where the side passes on to another face it bends.
        Hex to = around.In(*view, step, next);
        auto start = Around::Edges(from), end = Around::Edges(to);
        double bend = 1;
        for (int i = 0; i < 3; ++i)
            if (int64_t edge = 2 * around.scale; start[i] < edge && end[i] > edge)
                bend = std::min(bend, double(edge - start[i]) / double(end[i] - start[i]));
        if (bend < 1)
            boundary.push_back(
                ToLatLng(*view->face, glm::mix(from.Plane(), to.Plane(), bend) / double(around.scale)));
    }
    return boundary;
}

H3Index h3ToParent(H3Index cell, int resolution) {
    int own = h3GetResolution(cell);
    if (resolution < 0 || resolution > own) return 0;
    return (cell | ((H3Index(1) << DigitShift(resolution)) - 1)) -
           (H3Index(own - resolution) << kResolutionShift);
}

std::vector<H3Index> h3ToChildren(H3Index cell, int resolution) { return uncompact({&cell, 1}, resolution); }

int64_t maxUncompactSize(std::span<const H3Index> cells, int resolution) {
    int64_t size = 0;
    for (H3Index cell : cells)
        if (Covers(cell, resolution)) size += CountChildren(cell, resolution);
    return size;
}

std::vector<H3Index> uncompact(std::span<const H3Index> cells, int resolution) {
    std::vector<H3Index> all;
    all.reserve(maxUncompactSize(cells, resolution));
    for (H3Index cell : cells)
        if (Covers(cell, resolution)) AppendChildren(cell, resolution, all);
    return all;
}

}  // namespace Orvex
