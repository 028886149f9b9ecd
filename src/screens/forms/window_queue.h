#pragma once

#include <QBasicTimer>
#include <QObject>
#include <QSet>
#include <array>

class QWidget;
class TBForm;

// The fixed table of open screens: slots 1 to 50. A screen takes its slot when it is created and gives it back when
// it is destroyed; who opens a record looks here first for the screen that already shows it.
class TWindowQueue : public QObject {
    Q_OBJECT

public:
    static constexpr int MaxWindows = 50;

    int NewWindow() const;     // the first free slot, or -1
    int AddForm(TBForm* form); // its slot, or -1 when all are taken
    void NilForm(TBForm* form);
    int IndexOfObject(const TBForm* form) const;
    TBForm* form(int slot) const { return forms_[slot]; }
    QList<TBForm*> forms() const;    // in the order of their slots, without those put aside
    void ShowForm(TBForm* form);     // brings it, and the page that holds it, forward
    void MinimizeForm(TBForm* form); // out of sight, but still listed
    bool CloseForm(TBForm* form);    // wherever it is; false: it stays
    void HideForm(TBForm* form);     // puts it aside: it stays open, but nobody sees or lists it until it is shown again
    TBForm* CurrentForm() const;     // the one in front, or null

    QWidget* MainWindow = nullptr; // open screens stay above it

    template <class T>
    T* FindForm(const QString& key) const; // the open screen of that class with that key, or null
    template <class T, class Fits>
    T* Find(Fits fits) const;

Q_SIGNALS:
    void changed(); // a screen came, went or changed its caption

protected:
    void timerEvent(QTimerEvent* event) override;

private:
    std::array<TBForm*, MaxWindows + 1> forms_{}; // slot 0 stays empty
    QSet<TBForm*> aside_;
    QBasicTimer closed_; // runs out once no other screen is closed any more
};

extern TWindowQueue g_wq;

template <class T, class Fits>
T* TWindowQueue::Find(Fits fits) const {
    for (TBForm* form : forms_)
        if (auto* found = dynamic_cast<T*>(form); found && fits(*found)) return found;
    return nullptr;
}

template <class T>
T* TWindowQueue::FindForm(const QString& key) const {
    return Find<T>([&](const T& form) { return form.Key() == key; });
}
