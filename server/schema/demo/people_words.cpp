/*
 * Holds the fixed lists from which the demo data takes its names: first names, family names,
 * streets, schools and employers. There is no logic here, but code elsewhere leans on the order,
 * the spelling and the keys of some lists. addPast in resumes.cpp takes a school from one list,
 * and employersOf looks up the employers by area. A const object at namespace scope stays local to
 * its file unless an extern declaration is seen first, so the header must come in before the
 * definitions.
 */
#include "words.h"

namespace demo {

// 72 first names, as many as in menNames. Together with the 228 family names that makes 72 * 228 =
// 16416 different full names, so in a large set of people two may well share one. Tell people
// apart by their ID, not by their name.
const Words womenNames = {"Maria",   "Jennifer", "Linda",   "Patricia", "Susan",    "Jessica", "Sarah",    "Karen",     "Lisa",
                          "Nancy",   "Sandra",   "Ashley",  "Emily",    "Kimberly", "Donna",   "Michelle", "Carol",     "Amanda",
                          "Melissa", "Deborah",  "Rebecca", "Laura",    "Sharon",   "Cynthia", "Kathleen", "Amy",       "Angela",
                          "Shirley", "Brenda",   "Emma",    "Pamela",   "Nicole",   "Helen",   "Samantha", "Katherine", "Christine",
                          "Rachel",  "Carolyn",  "Janet",   "Heather",  "Diane",    "Julie",   "Joyce",    "Victoria",  "Kelly",
                          "Lauren",  "Joan",     "Olivia",  "Megan",    "Cheryl",   "Andrea",  "Hannah",   "Jasmine",   "Teresa",
                          "Gloria",  "Sofia",    "Rosa",    "Yolanda",  "Alicia",   "Priya",   "Aisha",    "Fatima",    "Mei",
                          "Ingrid",  "Keisha",   "Tamika",  "Lucia",    "Elena",    "Beatriz", "Natalie",  "Grace",     "Brittany"};

// Kept apart from womenNames so that a first name can be chosen to fit the person. James, Thomas,
// Scott and Ryan stand here and in lastNames too, so a name like "Scott Ryan" reads well either
// way round, and a search for one word may hit a first name or a family name.
const Words menNames = {"James",   "Robert",      "John",    "Michael", "David",    "William",  "Richard", "Joseph",    "Thomas",
                        "Carlos",  "Christopher", "Daniel",  "Matthew", "Anthony",  "Mark",     "Donald",  "Steven",    "Andrew",
                        "Paul",    "Joshua",      "Kenneth", "Kevin",   "Brian",    "George",   "Timothy", "Ronald",    "Jason",
                        "Edward",  "Jeffrey",     "Ryan",    "Jacob",   "Gary",     "Nicholas", "Eric",    "Jonathan",  "Stephen",
                        "Larry",   "Justin",      "Scott",   "Brandon", "Benjamin", "Samuel",   "Gregory", "Alejandro", "Frank",
                        "Patrick", "Raymond",     "Jack",    "Dennis",  "Jerry",    "Tyler",    "Aaron",   "Jose",      "Adam",
                        "Nathan",  "Henry",       "Marcus",  "Darnell", "Luis",     "Juan",     "Miguel",  "Omar",      "Ahmed",
                        "Wei",     "Dmitri",      "Tyrone",  "Rafael",  "Victor",   "Terrence", "Malik",   "Oscar",     "Walter"};

// The names stand in alphabetical order, which makes a double easy to spot when one is added.
// O'Brien and O'Connor carry an apostrophe: it would end a quoted SQL text early, so a statement
// put together by hand, as those in portal.cpp are, must double it before it takes in a family
// name. Some entries are also first names, such as James, Kelly, Ryan, Scott and Thomas, so one
// word alone does not tell which part of a name it is.
const Words lastNames = {
    "Adams",     "Aguilar",    "Ali",        "Allen",    "Alvarado",   "Anderson", "Andrews",  "Armstrong", "Bailey",    "Baker",
    "Banks",     "Barnes",     "Bauer",      "Bell",     "Bennett",    "Berg",     "Bishop",   "Black",     "Boyd",      "Bradley",
    "Brooks",    "Brown",      "Bryant",     "Burke",    "Burns",      "Butler",   "Campbell", "Carlson",   "Carpenter", "Carroll",
    "Carter",    "Castillo",   "Chavez",     "Chen",     "Clark",      "Coleman",  "Collins",  "Cook",      "Cooper",    "Cox",
    "Crawford",  "Cruz",       "Cunningham", "Daniels",  "Davis",      "Diaz",     "Dixon",    "Duncan",    "Dunn",      "Edwards",
    "Ellis",     "Evans",      "Ferguson",   "Fischer",  "Fisher",     "Flores",   "Ford",     "Foster",    "Fox",       "Franklin",
    "Freeman",   "Garcia",     "Gibson",     "Gomez",    "Gonzalez",   "Gordon",   "Graham",   "Grant",     "Gray",      "Green",
    "Griffin",   "Gutierrez",  "Hall",       "Hamilton", "Hansen",     "Harper",   "Harris",   "Harrison",  "Hart",      "Hayes",
    "Henderson", "Hernandez",  "Hicks",      "Hill",     "Hoffman",    "Holmes",   "Howard",   "Hughes",    "Hunt",      "Hunter",
    "Ibrahim",   "Jackson",    "Jacobs",     "James",    "Jenkins",    "Jensen",   "Jimenez",  "Johnson",   "Jones",     "Jordan",
    "Kelly",     "Kennedy",    "Khan",       "Kim",      "King",       "Klein",    "Knight",   "Kowalski",  "Kumar",     "Lane",
    "Larson",    "Lawrence",   "Lee",        "Lewis",    "Long",       "Lopez",    "Marshall", "Martin",    "Martinez",  "Mason",
    "Matthews",  "McDonald",   "Medina",     "Mendoza",  "Meyer",      "Miller",   "Mills",    "Mitchell",  "Moore",     "Morales",
    "Morgan",    "Morris",     "Murphy",     "Murray",   "Myers",      "Nelson",   "Nguyen",   "Novak",     "O'Brien",   "O'Connor",
    "Olson",     "Ortiz",      "Owens",      "Palmer",   "Park",       "Parker",   "Patel",    "Patterson", "Payne",     "Perez",
    "Perry",     "Peters",     "Peterson",   "Phillips", "Pierce",     "Porter",   "Powell",   "Price",     "Ramirez",   "Ramos",
    "Reed",      "Reyes",      "Reynolds",   "Rice",     "Richardson", "Riley",    "Rivera",   "Roberts",   "Robinson",  "Rodriguez",
    "Rogers",    "Romero",     "Rose",       "Ross",     "Ruiz",       "Russell",  "Ryan",     "Salazar",   "Sanchez",   "Sanders",
    "Schmidt",   "Schneider",  "Schultz",    "Scott",    "Shaw",       "Simmons",  "Simpson",  "Singh",     "Smith",     "Snyder",
    "Soto",      "Spencer",    "Stephens",   "Stevens",  "Stewart",    "Stone",    "Sullivan", "Taylor",    "Thomas",    "Thompson",
    "Torres",    "Tran",       "Tucker",     "Turner",   "Vargas",     "Vasquez",  "Wagner",   "Walker",    "Wallace",   "Ward",
    "Warren",    "Washington", "Watkins",    "Watson",   "Weaver",     "Webb",     "Weber",    "Wells",     "West",      "White",
    "Williams",  "Willis",     "Wilson",     "Wong",     "Wood",       "Woods",    "Wright",   "Young"};

// Each entry is a street name with its kind written out, as in "Cedar Lane", and without a house
// number, town or postal code. Whatever builds an address has to add those. The longest entry is
// "Washington Street" with 17 characters, which matters when a column or a form is narrow.
const Words streets = {
    "Ashland Avenue", "Birch Street",      "Cedar Lane",      "Cermak Road",     "Chestnut Street", "Church Street",   "Clark Street",
    "Damen Avenue",   "Elm Street",        "Fairview Avenue", "Forest Avenue",   "Franklin Street", "Garfield Avenue", "Grand Avenue",
    "Grove Street",   "Halsted Street",    "Harlem Avenue",   "Highland Avenue", "Hillcrest Drive", "Jackson Street",  "Jefferson Street",
    "Kedzie Avenue",  "Kimball Avenue",    "Lake Street",     "Laurel Drive",    "Lincoln Avenue",  "Locust Street",   "Madison Street",
    "Main Street",    "Maple Avenue",      "Meadow Lane",     "Mill Road",       "Monroe Street",   "Oak Street",      "Ogden Avenue",
    "Park Avenue",    "Pine Street",       "Pulaski Road",    "Ridge Road",      "River Road",      "Roosevelt Road",  "School Street",
    "Spruce Street",  "Spring Street",     "Sunset Drive",    "Sycamore Lane",   "Union Street",    "Valley Road",     "Vine Street",
    "Walnut Street",  "Washington Street", "Western Avenue",  "Willow Lane",     "Winthrop Avenue", "Wood Street",     "York Road"};

// The first entry must stay a high school: addPast gives it to everybody who applied before the
// age of about 23. The ending counts as well. A name that ends with "High School" is stored as
// type HS with graduation at about 18, and any other name as CC with graduation at about 21.
// "Ashbury High School" is thus HS, and "Prairie Bluff College" is CC.
const Words schools = {"Willowmere High School",       "Dunmore Township High School", "Ashbury High School",
                       "Kettle Creek High School",     "Prairie Bluff College",        "Harper Valley College",
                       "Stonewater Community College", "Illiana Trades Institute",     "Lake Arbor University",
                       "Marlowe Business School",      "Fox Bend Community College",   "Calumet Bay Trades Academy"};

// The key is the service area of a trade. employersOf in resumes.cpp asks for IN, TE, CL, ME and
// HO by at(), which throws when a key is missing, so none of the five may be dropped or renamed.
// IN also serves every trade whose own area has no entry here. No list may be empty, because
// addPast picks one employer from whichever list it gets. "Eagle Tool & Die" has an ampersand,
// which needs escaping wherever the name goes into HTML or XML.
const std::map<std::string_view, Words> employers = {
    {"IN",
     {"Ace Fasteners", "Allied Parcel", "Blue Line Logistics", "Castle Rock Foods", "Champion Plastics", "Granite Supply",
      "Great Plains Packing", "Hometown Hardware", "Keystone Castings", "Lakeland Dairy", "Midland Stamping", "Northern Cold Storage",
      "Pioneer Packaging", "Summit Warehousing", "Tri-County Movers", "United Label", "Windy City Windows"}},
    {"TE",
     {"Carver Printing", "Dalton Freight", "Eagle Tool & Die", "Harbor Electric", "Metro Transit Parts", "Sterling Cabinets",
      "Three Rivers Steel", "Valley Machine", "Westline Controls"}},
    {"CL",
     {"Crestline Insurance", "First Street Bank", "Hanover Title Office", "Quality Office Products", "Rivertown School District",
      "Tollway Travel Agency", "Brightside Utilities", "Northgate Realty"}},
    {"ME",
     {"Brightwater Clinic", "Elmwood Care Center", "Lakeside Family Practice", "Oak Brook Dental", "Harvest Hill Home Care",
      "Linden Street Hospital"}},
    {"HO",
     {"Bay View Grill", "City Grocers", "Fairway Markets", "Gateway Hotels", "Maple Leaf Bakery", "Parkside Cafe",
      "Red Barn Restaurants"}}};

} // namespace demo
