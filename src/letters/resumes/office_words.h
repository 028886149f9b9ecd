#pragma once

#include "letters/resumes/parser/words.h"

ResumeWords OfficeResumeWords(); // with the names and keywords that the office keeps
