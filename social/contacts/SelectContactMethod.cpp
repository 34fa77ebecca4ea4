/*
 * Lists a contact's addresses and waits until the player confirms one or leaves. Run builds the
 * choices and draws them through Pick, every press on a row calls Pick again, and _picked carries
 * the selection back to Run.
 */
#include "social/contacts/SelectContactMethod.h"

#include "social/crossgame/SocialRow.h"
#include "social/crossgame/SocialTexts.h"

namespace Orvex {

SelectContactMethod::Choices SelectContactMethod::ChoicesOf(const ContactInfo& contact) {
    Choices choices;
    for (const std::string& number : contact.PhoneNumbers) choices.emplace_back(number, ContactMethod::Sms);
    for (const std::string& email : contact.Emails) choices.emplace_back(email, ContactMethod::Email);
    return choices;
}

// Draws all rows anew, which also takes the mark off the previous one. The click handlers keep a
// reference to choices, so it has to outlive them; Run holds it while it waits.
void SelectContactMethod::Pick(const Choices& choices, size_t picked) {
    _picked = picked;
    _addresses->Show<SocialRow>(choices.size(), [&](SocialRow& row, size_t i) {
        row.Show(choices[i].second == ContactMethod::Sms ? "phone" : "mail", choices[i].first, "");
        row.ShowPicked(i == picked);
        row.face->Clicked.Add(*this, [this, &choices, i] { Pick(choices, i); });
    });
}

Task<std::optional<SelectContactMethod::Choices::value_type>> SelectContactMethod::Run(ContactInfo contact) {
    const Choices choices = ChoicesOf(contact);
    _title->SetText(_texts->Format("select_contact_method_title", contact.Name));
    _description->SetText(_texts->Format("select_contact_method_description", contact.Name));
    // Preselects the first and replaces what an earlier run left in _picked. The contact needs at
    // least one address, because the index isn't checked below.
    Pick(choices, 0);
    const Button* answer = co_await Choice(*_chooseButton, *_cancelButton);
    if (answer != &*_chooseButton) co_return std::nullopt;
    co_return choices[_picked];
}

}  // namespace Orvex
