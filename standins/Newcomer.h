#pragma once

#include <functional>
#include <string>

namespace Orvex::StandIns {

class PlayedGame;

// Somebody who plays for the first time: does only what the hand, an arrow, a light or words ask for, and
// where nothing does, the one thing that there is to do on a screen.
class Newcomer {
public:
    explicit Newcomer(PlayedGame& played) : _played(&played) {}

    // Does the next thing or waits for it; in either case some time passes.
    void Play();
    // They go on in another game; what they know of the way stays.
    void MoveTo(PlayedGame& played) { _played = &played, _idle = 0; }

    // How long they look before they do something, and how long they read a line of 60 letters.
    double looks = 0.5, reads = 0;
    std::string way;  // what they have done

private:
    template <class T>
    std::vector<T*> All() const;
    std::string Screen() const;

    void Press(const std::string& part);
    bool PressAny(std::initializer_list<const char*> buttons);
    void Read();
    bool Listen();
    bool FollowHand();
    bool ThrowDice();
    bool HarvestDice();
    bool FollowArrow();
    bool FollowMark();
    bool TellName();
    bool FollowGuide();
    bool GoOn();

    PlayedGame* _played;
    double _idle = 0;
};

}  // namespace Orvex::StandIns
