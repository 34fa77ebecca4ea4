#pragma once

#include "app/screens/Dialog.h"
#include "engine/ui/Widgets.h"
#include "social/contacts/NativeRequestService.h"

namespace Orvex {

class SocialTexts;

// Which of several addresses to write to; none if the player has had enough.
class SelectContactMethod : public Dialog {
public:
    using Choices = std::vector<std::pair<std::string, ContactMethod>>;
    // Numbers come first.
    static Choices ChoicesOf(const ContactInfo& contact);
    Task<std::optional<Choices::value_type>> Run(ContactInfo contact);

private:
    void Pick(const Choices& choices, size_t picked);

    Slot<Label> _title{this, "title"}, _description{this, "description"};
    Slot<Column> _addresses{this, "addresses"};
    Slot<Button> _chooseButton{this, "chooseButton"}, _cancelButton{this, "cancelButton"};
    Inject<SocialTexts> _texts;
    size_t _picked = 0;
};

}  // namespace Orvex
