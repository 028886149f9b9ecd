#pragma once

#include "platform/outside_files/limited_run.h"

#include <QDataStream>

// What strangers have sent is read by a program of its own, src/platform/outside_files/main.cpp: a file that is made to
// take all memory or to last for hours ends that one, and the next file is read.

// Why there is nothing of this file, for the user.
QString refusalOf(RunEnd end, const QString& file);

// What the reader says about it. Throws a std::runtime_error whose text is for the user.
QByteArray askReader(const QString& way, const QString& file, const QString& detail = {}, const std::function<bool()>& goesOn = {});

template <class T>
T readOutside(const char* way, const QString& file, const QString& detail = {}, const std::function<bool()>& goesOn = {}) {
    QDataStream answer(askReader(way, file, detail, goesOn));
    T read;
    answer >> read;
    return read;
}

// For the reader: what can't take longer than this for the client, which does the same with what it gets.
void mayTakeSeconds(int more);
