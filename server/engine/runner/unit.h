#pragma once

#include "engine/errors.h"
#include "engine/session/session.h"

namespace engine {

// A change and its triggers happen together or not at all.
class Unit {
public:
    // What may only read keeps no other writer waiting until it changes something.
    explicit Unit(ServerSession& session, bool mayOnlyRead = false) : m_session(session) {
        session.beginUnseen();
        m_outermost = !session.inTransaction();
        if (m_outermost) session.begin({});
        try {
            if (!m_outermost || !mayOnlyRead) session.beforeChange();
        } catch (const Error&) { // another session writes; a transaction left open would swallow all that follows
            if (m_outermost) session.rollback();
            throw;
        }
        if (!m_outermost) engine::execute(session.db, "SAVEPOINT unit");
        m_count = session.facts.transactionCount;
    }
    ~Unit() {
        if (m_done || !m_session.inTransaction()) return;
        try {
            m_session.undoUnit(m_outermost);
        } catch (const Error&) { // of a damaged file: what ends the unit tells it
        }
    }
    void finish() {
        if (m_session.facts.transactionCount < m_count) {
            m_done = true;
            throw failure(3609, "The transaction ended in the trigger. The batch has been aborted.");
        }
        if (m_outermost)
            m_session.commit();
        else
            engine::execute(m_session.db, "RELEASE unit");
        m_done = true;
    }

private:
    ServerSession& m_session;
    bool m_outermost = false, m_done = false;
    int m_count = 0;
};

} // namespace engine
