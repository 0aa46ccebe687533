/*
 * Shares constants with the tests: AddModule writes IDB_NEW and IDB_BROWSE into a record.
 */
#pragma once

#define IDD_SHEET 100
#define IDB_SMALL 101
#define IDB_LARGE 102
#define IDB_NEW 103
#define IDB_BROWSE 104

#define SERVER_ANSWER_EVENT "FixtureServerAnswers"
