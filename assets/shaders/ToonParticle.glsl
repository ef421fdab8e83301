// Inked clouds, splashes and flashes. Uv is (u, v, age 0..1, ramp), Uv1 (shape, frames, seed): the shape is a cell of the
// atlas, whose red channel is the tone and whose alpha the distance to the edge, 0.5 on it. The ramp's row gives the colour
// for eight ages of eight tones. A shape wears away from its edge as it grows old.
//@ queue 3000
//@ blend alpha
//@ cull off
//@ color _BaseColor FFFFFF 1
//@ color _InkColor 2B1E33 1
//@ texture _AtlasMap disc
//@ texture _RampMap white
//@ float _Columns 8
//@ float _RampRows 32
//@ float _InkWidth 0.07

vec3 Place(vec3 position) { return position; }

#ifdef FRAGMENT
vec4 Shade()
{
    float age = clamp(Uv.z, 0.0, 0.999);
    float cell = Uv1.x + floor(fract(age * 3.0 + Uv1.z) * max(Uv1.y, 1.0));
    vec2 corner = vec2(mod(cell, _Columns), _Columns - 1.0 - floor(cell / _Columns));
    vec4 shape = texture(_AtlasMap, (corner + clamp(Uv.xy, 0.01, 0.99)) / _Columns);
    float edge = mix(0.5, 1.0, age * age * age);
    float cover = smoothstep(edge - 0.04, edge + 0.02, shape.a);
    vec2 ramp = vec2((floor(age * 8.0) * 8.0 + floor(shape.r * 7.99) + 0.5) / 64.0, 1.0 - (Uv.w + 0.5) / _RampRows);
    vec3 color = texture(_RampMap, ramp).rgb * VertexColor.rgb * BaseColor.rgb;
    color = mix(_InkColor.rgb, color, smoothstep(edge + _InkWidth - 0.03, edge + _InkWidth, shape.a));
    return vec4(ThroughAir(color, 0.5), cover * VertexColor.a * BaseColor.a);
}
#endif
