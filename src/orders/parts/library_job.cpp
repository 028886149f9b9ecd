/*
 * Moves a copied order to the division and contact of a library job, then clears the contacts that
 * do not belong to the division it ends up with.
 */
#include "orders/parts/library_job.h"

#include "controls/fields/key_edit.h"
#include "database/database.h"
#include "orders/parts/contact_box.h"
#include "orders/parts/order_division.h"

void TakeCustomer(const LibraryJob& job, OrderDivision& owner, ContactBox& caller, std::initializer_list<ContactBox*> others) {
    if (!job.division.isEmpty()) {
        owner.id.SetEditText(job.division);
        owner.id.leave(); // it may ask
        caller.key.SetEditText(job.contact);
        caller.key.leave(); // his numbers follow
    }
    // Read only after the division has been left, from the field and not from the job, so that the
    // check follows whatever that step leaves there. It also runs when the job names no division.
    const QStringList own = db1.Query("SELECT Contact_ID FROM ContactMaster WHERE Division_ID = " + owner.id.GetSQLText()).texts();
    const auto check = [&](ContactBox& contact) {
        if (!own.contains(contact.key.GetEditText())) contact.key.Clear();
    };
    check(caller);
    for (ContactBox* contact : others) check(*contact);
}
