-- The texts that are shipped with the game, from one JSON file per language. Run where those lie.
CREATE TABLE items (HexId text primary key, ObjectId text, Name text, Type text, Language text, Text text,
                    epoch integer, last_access integer);
WITH languages(name) AS (VALUES ('English'), ('German'))
INSERT INTO items
SELECT name || '/' || key, CAST(key AS BLOB), key, 'PRE_BUILT', name, CAST(value AS BLOB), 0, 0
FROM languages, json_each(readfile(name || '.json'));
