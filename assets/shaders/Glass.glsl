// Bodies one can look through: ghosts, shields, bubbles, ice. Clearer in the middle than at the edges.
//@ queue 3000
//@ blend alpha
//@ color _BaseColor E8F0FF 0.55
//@ color _EmissionColor 000000 1
//@ color _RimColor FFFFFF 0.7
//@ color _InkColor 000000 0          around it, so that it is seen before anything pale
//@ float _Gloss 0.5
//@ float _Facets 0                   1: cracks and facets, as ice has; the tangents lead from its middle to each vertex

vec3 Place(vec3 position) { return position; }

#ifdef FRAGMENT
vec4 Shade()
{
    vec3 normal = SeenNormal();
    vec3 eye = normalize(CameraPosition.xyz - WorldPosition);
    float edge = 1.0 - clamp(dot(normal, eye), 0.0, 1.0);
    vec3 way = TangentData.xyz * 3.0;
    float facets = _Facets * step(0.5, fract(way.x + way.y * 1.7 - way.z * 0.9));
    float light = 0.7 + 0.3 * smoothstep(-0.1, 0.1, dot(normal, SunDirection.xyz));
    vec3 color = VertexColor.rgb * BaseColor.rgb * (light + 0.12 * facets);
    color = mix(color, _RimColor.rgb, _RimColor.a * smoothstep(0.55, 0.75, edge));
    float ink = _InkColor.a * smoothstep(0.26, 0.42, edge);
    color = mix(color, _InkColor.rgb, ink);
    // Towards the edge, where it leaves the face within free.
    vec3 between = normalize(0.35 * eye + SunDirection.xyz);
    float shine = _Gloss * smoothstep(0.5, 0.55, pow(max(dot(normal, between), 0.0), 40.0));
    float alpha = BaseColor.a * VertexColor.a * mix(0.75, 1.25, edge) + shine;
    alpha = max(alpha, 0.9 * ink);
    return vec4(ThroughAir(color + shine + Emission.rgb, 0.6), clamp(alpha, 0.0, 1.0));
}
#endif
